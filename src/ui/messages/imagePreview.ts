import { createApp, h, nextTick, reactive } from 'vue'
import { never } from '@/core/pure/never'

/** Milliseconds within which a picture isn't closed: the second tap of a wet finger asks for that, a little later. */
const OPENING = 700

const state = reactive({ show: false, images: [] as string[] })
let shownAt = 0
let created: Promise<void> | undefined
/** Pictures are shown while this is still the one that asked for them. */
let request = {}

function closeByTap(): void {
  if (Date.now() - shownAt > OPENING) state.show = false
}

/** The one preview of the app, made at its first use. */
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
  // What could not be fetched is fetched again at the next use.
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

/** Shows pictures over the whole screen. Nothing can wait on it. */
export const $qyImagePreview = Object.assign(
  (images: string[]): Promise<never> => {
    void open(images)
    return never()
  },
  {
    getVisiable: (): boolean => state.show,
    /** Pictures that are not shown yet stay away. */
    cancel: (): void => void (request = {}),
    close(): void {
      request = {}
      state.show = false
    },
  },
)
