import { checkRight } from '../billRights'
import { isUnlocked, stateChanged } from '../billStates'
import { storedBills } from '../families'
import { isFields, type Call, type Route } from '../route'
import type { Bill } from '../types'
import { newId } from '../world'

/**
 * Finds the bill with this id, or with a line that has it, for a user who may view it. Undefined for the component
 * gallery, whose bills aren't stored.
 */
function findOwner(call: Call, id: unknown) {
  const found = storedBills(call.world).find(
    ({ bill }) => bill.id === id || bill.details.some((line) => line.id === id),
  )
  if (found) checkRight(call, found.resource, 'view')
  return found
}

/** Refuses a bill whose pictures can't be changed. */
function openBill(call: Call, id: unknown): Bill | undefined {
  const found = findOwner(call, id)
  if (found && !isUnlocked(found.resource, found.bill)) throw stateChanged()
  return found?.bill
}

/**
 * Stores pictures as data URLs. A unique suffix tells identical pictures apart. The names of removed pictures
 * arrive as a list or separated by line breaks.
 */
function changePictures(call: Call) {
  const { world, params, fields } = call
  const bill = openBill(call, params.id)
  const removed = [fields.del_filename ?? []].flat().join('\r\n').split('\r\n')
  const kept = (world.pictures[params.id ?? ''] ?? []).filter((address) => !removed.includes(address))
  const added = [fields['input_files[]'] ?? []]
    .flat()
    .map((address) => `${address}#${newId(world, 'picture')}`)
  world.pictures[params.id ?? ''] = [...kept, ...added]
  const stored = pictures({ world, params })
  const line = bill?.details.find(({ id }) => id === params.id)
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

/** Returns the pictures of a cloud bill, which are part of the bill. */
function attachmentsOf(call: Call): Attachment[] {
  const bill = openBill(call, call.query.id)
  if (!bill) return []
  bill.images ??= []
  return bill.images as Attachment[]
}

function attach(call: Call) {
  const url = isFields(call.body) ? String(call.body.file) : ''
  attachmentsOf(call).push({ id: newId(call.world, 'picture'), url })
  return url
}

/** Removes one picture, or all if none is named. */
function detach(call: Call) {
  const attachments = attachmentsOf(call)
  const { fileId } = call.query
  const kept = fileId === undefined ? [] : attachments.filter(({ id }) => id !== fileId)
  attachments.splice(0, attachments.length, ...kept)
  return {}
}

export const routes: Route[] = [
  {
    path: '/upload/billId/:id/getAnnexByBillId',
    answer(call) {
      findOwner(call, call.params.id)
      return pictures(call)
    },
  },
  { path: '/upload/billId/:id/uploadPictures', answer: changePictures },
  { path: '/upload/detailId/:id/uploadDetailPicturesMultipleWithMaxCount', answer: changePictures },
  {
    path: '/accounts/:shop/checkbills/detailId/:id/uploadCheckPicturesMultipleWithMaxCount',
    answer: changePictures,
  },
  { path: '/hsm/upload', answer: attach },
  { path: '/hsm/delete', answer: detach },
]
