import { ask, audit, reload, runSteps, say, type ActionRow, type Step } from '@/bill-common/actions'
import { j4Actions, refuseEmpty } from '@/bill-common/j4/j4Actions'
import { needFields } from '@/bill-common/j4/j4Header'
import { liveLines } from '@/bill-common/lines'
import { readNumber } from '@/core/pure/numbers'
import { Stopped, showConfirm } from '@/ui/messages'
import { carBill } from './family'
import type { Bill, Header } from './record'

export const checkHeader: Step<{ header: Header }> = ({ header }) =>
  needFields(header, {
    业务日期: header.businessDate,
    机构: header.shopDTO?.id,
    成品仓库: header.inHouseDTO?.id,
    材料仓库: header.outHouseDTO?.id,
  })

/** Refuses finished goods that have no material with an amount, while it can be given. */
export const checkMaterials: Step<Bill> = async ({ header, lines }) => {
  if (!carBill.isPartOpen(header, 'lines')) return
  const message = liveLines(lines)
    .filter(({ bomDetail }) => !liveLines(bomDetail ?? []).some(({ factCount }) => readNumber(factCount)))
    .map(({ goodsDTO }) => `成品【${goodsDTO?.name}】至少含一条实际数量大于零的材料</br>`)
    .join('')
  if (!message) return
  await showConfirm({ message })
  throw new Stopped()
}

const checkContent: Step<Bill> = (bill, run) => runSteps(bill, [checkMaterials, refuseEmpty], run)

const usual = j4Actions(carBill, { checkContent, saved: say('保存成功') })

export const actions: ActionRow<Bill>[] = [
  usual.remove,
  {
    ...usual.audit,
    steps: [ask('确定要审核该单据吗?'), checkContent, audit(carBill.requests.audit), reload, say('审核成功')],
  },
  usual.unaudit,
  usual.save,
  { ...usual.weigh, class: 'yellow' },
  usual.unweigh,
  usual.endWeighing,
]
