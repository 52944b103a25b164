import { isAudited } from '../billStates'
import { billResources, storedBills } from '../families'
import { isFields, Refusal, type Call, type Route } from '../route'

// Evaluations of deliveries by stores. All three kinds of receipts use the path of the first kind.

/** The receipts by their numeric bill type. */
const receipts: Record<string, string> = {
  20: 'stockinbills',
  33: 'distributioninbills',
  42: 'shopdirectinbills',
}

const items = [
  { evaluateName: '送货准时', memo: '按约定时间送达', score: 90 },
  { evaluateName: '货品新鲜', memo: '', score: null },
  { evaluateName: '包装完好', memo: '', disableFlag: '1', score: null },
]

const records = ({ world, params }: Call) => ({
  supplierEvaluateRecords: world.scores.get(params.bill ?? '') ?? items,
})

/** Returns the chosen receipts, and those among them that can be evaluated: audited and not evaluated yet. */
function chosen({ world, fields }: Call) {
  const ids = String(fields.billIds ?? fields.billId).split(',')
  const type = fields.billType === undefined ? undefined : receipts[String(fields.billType)]
  const types = type === undefined ? Object.values(receipts) : [type]
  const bills = storedBills(
    world,
    billResources.filter(({ resource }) => types.includes(resource)),
  ).filter(({ bill }) => ids.includes(bill.id))
  const scorable = bills.filter(
    ({ resource, bill }) => isAudited(resource, bill) && !world.scores.has(bill.id),
  )
  return { bills, scorable }
}

const nameOf = (record: unknown) => (isFields(record) ? record.name : undefined)

const check = (call: Call) => ({
  checkEvaluates: chosen(call).scorable.map(({ bill: { shopDTO, supplierDTO, rdcDTO } }) => ({
    ...{ shop: nameOf(shopDTO), supplier: nameOf(supplierDTO), center: nameOf(rdcDTO) },
  })),
})

function save(call: Call) {
  const { bills, scorable } = chosen(call)
  // Unknown bills aren't refused, because the component gallery evaluates one.
  if (scorable.length < bills.length) throw new Refusal('只能对已审核未评价的单据进行评价')
  const given = (call.fields.records as object[]).map((record) => ({
    ...record,
    emp: call.account.name,
    evaluateDate: Date.now(),
  }))
  for (const { bill } of scorable) call.world.scores.set(bill.id, given)
  return { message: '评价成功' }
}

const path = '/accounts/:shop/stockinbills'

export const routes: Route[] = [
  { path, verb: 'PUT', m: 'checkEvaluate', answer: check },
  { path: `${path}/evaluate/:bill`, answer: records },
  { path: `${path}/evaluateAll/:type`, answer: records },
  { path: `${path}/users/:user`, m: 'saveEvaluate', answer: save },
  { path: `${path}/users/:user`, m: 'batchEvaluate', answer: save },
]
