import { router } from '@/core/router'
import { callApi } from '@/server'
import { $qyImagePreview, $qyToast } from '@/ui/messages'

/**
 * Reads the item's id from the HTML in a picture cell. DOMParser neither loads resources nor runs scripts.
 */
function goodsIdIn(markup: unknown): string | null | undefined {
  const { body } = new DOMParser().parseFromString(String(markup ?? ''), 'text/html')
  return body.firstElementChild?.getAttribute('data-goods-id')
}

export async function showPictures(markup: unknown): Promise<void> {
  const goodsId = goodsIdIn(markup)
  if (!goodsId) return
  const { value: screen } = router.currentRoute
  const pictures = await callApi<string[]>('reportForm.getGoodsImagesList', goodsId)
  if (router.currentRoute.value !== screen) return
  await (pictures.length ? $qyImagePreview(pictures) : $qyToast.fail('没有可查看图片!'))
}
