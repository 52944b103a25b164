import { createApp, h, nextTick, reactive } from 'vue'
import { endWithoutResult } from '@/core/pure/never'

const state = reactive({ show: false, images: [] as string[] })
let created: Promise<void> | undefined

/** The one preview of the app, made at its first use. */
async function create(): Promise<void> {
  const { ImagePreview } = await import('./vantPreview')
  createApp(() =>
    h(ImagePreview, {
      ...state,
      closeOnPopstate: false,
      'onUpdate:show': (shown: boolean) => (state.show = shown),
    }),
  ).mount(document.body.appendChild(document.createElement('div')))
}

async function open(images: string[]): Promise<void> {
  created ??= create()
  await created
  state.images = images
  await nextTick()
  state.show = true
}

/** Shows pictures over the whole screen. Nothing can wait on it. */
export const $qyImagePreview = Object.assign(
  (images: string[]): Promise<never> => {
    void open(images)
    return endWithoutResult()
  },
  {
    getVisiable: (): boolean => state.show,
    close(): void {
      state.show = false
    },
  },
)
