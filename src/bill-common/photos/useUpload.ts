import { onReturn } from '@/core/router'
import { runAction, SignedOut } from '@/ui/messages'

/**
 * Returns a function that stores a picture at once. If the sign-in expires meanwhile, `save` runs again when the
 * user is back: the picture exists nowhere else.
 */
export function useUpload<Picture>(save: (picture: Picture) => Promise<void>) {
  let upload: (() => Promise<void>) | undefined
  onReturn(() => upload && void runAction(upload))

  return (picture: Picture): Promise<void> => {
    upload = async () => {
      try {
        await save(picture)
      } catch (failure) {
        if (!(failure instanceof SignedOut)) upload = undefined
        throw failure
      }
      upload = undefined
    }
    return upload()
  }
}
