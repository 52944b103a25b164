import { isFields, type Call, type Route } from '../route'
import { newId } from '../world'

/** Pictures are kept, and handed out, as data addresses; the removed ones come as a list or line by line. */
function changePictures({ world, params, fields }: Call) {
  const removed = [fields.del_filename ?? []].flat().join('\r\n').split('\r\n')
  const kept = (world.pictures[params.id ?? ''] ?? []).filter((address) => !removed.includes(address))
  world.pictures[params.id ?? ''] = [...kept, ...[fields['input_files[]'] ?? []].flat().map(String)]
  const stored = pictures({ world, params })
  const line = Object.values(world.bills)
    .flat()
    .flatMap(({ details }) => details)
    .find(({ id }) => id === params.id)
  if (line) line.images = stored.storeBillImags
  return { ...stored, message: '保存成功' }
}

const pictures = ({ world, params }: Pick<Call, 'world' | 'params'>) => ({
  storeBillImags: (world.pictures[params.id ?? ''] ?? []).map((imagUrl) => ({ imagUrl })),
})

interface Attachment {
  id: string
  url: string
}

/** The list in which a cloud bill carries its pictures. */
function attachmentsOf({ world, query }: Call): Attachment[] {
  const bill = Object.values(world.bills)
    .flat()
    .find(({ id }) => id === query.id)
  if (!bill) return []
  bill.images ??= []
  return bill.images as Attachment[]
}

function attach(call: Call) {
  const url = isFields(call.body) ? String(call.body.file) : ''
  attachmentsOf(call).push({ id: newId(call.world, 'picture'), url })
  return url
}

/** Removes one picture, or all of them when none is named. */
function detach(call: Call) {
  const attachments = attachmentsOf(call)
  const { fileId } = call.query
  const kept = fileId === undefined ? [] : attachments.filter(({ id }) => id !== fileId)
  attachments.splice(0, attachments.length, ...kept)
  return {}
}

export const routes: Route[] = [
  { path: '/upload/billId/:id/getAnnexByBillId', answer: pictures },
  { path: '/upload/billId/:id/uploadPictures', answer: changePictures },
  { path: '/upload/detailId/:id/uploadDetailPicturesMultipleWithMaxCount', answer: changePictures },
  {
    path: '/accounts/:shop/checkbills/detailId/:id/uploadCheckPicturesMultipleWithMaxCount',
    answer: changePictures,
  },
  { path: '/hsm/upload', answer: attach },
  { path: '/hsm/delete', answer: detach },
]
