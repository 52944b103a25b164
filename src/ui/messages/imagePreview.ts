import { createApp, h, nextTick, reactive } from 'vue'
import { never } from '@/core/pure/never'
import { showAlert } from './dialog'

/** Milliseconds in which taps don't close a new preview: wet fingers often tap twice. */
const OPENING = 700

const state = reactive({ show: false, images: [] as string[] })
let shownAt = 0
let created: Promise<void> | undefined
/** The newest request. Pictures of an older or a cancelled one aren't shown any more. */
let request = {}

function closeByTap(): void {
  if (Date.now() - shownAt > OPENING) state.show = false
}

/** Creates the app's only preview, at its first use. */
async function create(): Promise<void> {
  const { ImagePreview } = await import('./vantPreview')
  createApp(() =>
    h(ImagePreview, {
      ...state,
      closeOnPopstate: false,
      'onUpdate:show': closeByTap,
    }),
  ).mount(document.body.appendChild(document.createElement('div')))
}

async function open(images: string[]): Promise<void> {
  const asked = (request = {})
  // If the code fails to load, the next call tries again.
  created ??= create().catch((failure) => {
    created = undefined
    throw failure
  })
  await created
  if (request !== asked) return
  state.images = images
  await nextTick()
  state.show = true
  shownAt = Date.now()
}

/** Shows pictures over the whole screen. The promise never settles. */
export const $qyImagePreview = Object.assign(
  (images: string[]): Promise<never> => {
    open(images).catch(() => showAlert({ message: '请求失败！' }))
    return never()
  },
  {
    getVisiable: (): boolean => state.show,
    /** Drops a request whose pictures aren't shown yet. */
    cancel: (): void => void (request = {}),
    close(): void {
      request = {}
      state.show = false
    },
  },
)
