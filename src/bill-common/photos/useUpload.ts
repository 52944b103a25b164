import { onReturn } from '@/core/router'
import { runAction, SignedOut } from '@/ui/messages'

/**
 * For pictures that are stored as soon as they are there. Where the sign-in expires meanwhile, `store` runs again for
 * the user who has come back: nobody else has the picture any more.
 */
export function useUpload<Picture>(store: (picture: Picture) => Promise<void>) {
  let upload: (() => Promise<void>) | undefined
  onReturn(() => upload && void runAction(upload))

  return (picture: Picture): Promise<void> => {
    upload = async () => {
      try {
        await store(picture)
      } catch (failure) {
        if (!(failure instanceof SignedOut)) upload = undefined
        throw failure
      }
      upload = undefined
    }
    return upload()
  }
}
