import { Stopped } from '@/ui/messages'
import { shell, type PictureOptions } from '../shell'
import { attempt } from './attempt'
import { refuse } from './refusal'

// Scanning and taking pictures have no time limit: users may take as long as they like to aim or choose.

export async function barcodeScan(): Promise<string> {
  if (!shell.barcodeScanner) return refuse('无法使用扫码功能')
  const text = await attempt(shell.barcodeScanner, (scanner) =>
    scanner.scan({
      preferFrontCamera: false,
      showFlipCameraButton: true,
      showTorchButton: true,
      torchOn: true,
      saveHistory: true,
      prompt: '',
      resultDisplayDuration: 500,
      orientation: 'portrait',
      disableAnimations: true,
      disableSuccessBeep: false,
    }),
  ).catch(() => refuse('二维码扫码失败'))
  return text || refuse('未扫描到任何数据')
}

async function getPicture(options: PictureOptions): Promise<string> {
  const picture = await attempt(shell.camera, (camera) => camera.getPicture(options)).catch(
    (error: unknown) => {
      const reason = error instanceof Error ? error.message : error
      if (reason === 'No Image Selected') throw new Stopped()
      return ''
    },
  )
  return picture || refuse('获取图片失败')
}

/** Pictures are returned as the base64 text of a JPEG, without the "data:" prefix. */
export const camera = {
  getPictureByCamera: () => getPicture({ source: 'camera', quality: 30, correctOrientation: true }),
  getPictureByLibrary: () => getPicture({ source: 'library', quality: 30, maxWidth: 800, maxHeight: 800 }),
}
