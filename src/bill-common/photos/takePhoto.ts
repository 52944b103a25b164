import { $qyNative } from '@/device/bridge'
import { chooseOne } from '@/ui/popups/choices'
import type { Photo } from './photos'
import { shrinkPhoto } from './shrinkPhoto'

const sources = [
  { name: '拍摄', take: $qyNative.camera.getPictureByCamera },
  { name: '从手机相册选择', take: $qyNative.camera.getPictureByLibrary },
]

/** Returns a new picture from the device's camera or album. */
export async function takePhoto(): Promise<Photo> {
  const { take } = await chooseOne(sources)
  return { imagUrl: await shrinkPhoto(`data:image/jpeg;base64,${await take()}`), type: 'add' }
}
