import { ask, copy, reload, runSteps, say, send, type ActionRow, type Step } from '@/bill-common/actions'
import { inEdition } from '@/bill-common/editions'
import { j4Actions, refuseEmpty } from '@/bill-common/j4/j4Actions'
import { isAtStage } from '@/bill-common/j4/j4Header'
import { savePlan } from '@/bill-common/order-plans/savePlan'
import { round } from '@/bill-common/round'
import { $qyToast } from '@/ui/messages'
import { auditSteps, saveIfOpen } from './audit'
import { shopOrder } from './family'
import { BILL_TYPE, type Bill, type Line } from './record'

const { requests } = shopOrder

/** Shows the current stock. It comes with the answer to `getStoreAmount`, not with the bill. */
const showStock: Step<Bill> = async (bill, run) => {
  await runSteps(bill, [saveIfOpen, send(requests.operation('getStoreAmount', false)), reload], run)
  const { shopOrderBills: [stocked] = [] } = run.answer as { shopOrderBills?: { details?: Line[] }[] }
  const stock = stocked?.details ?? []
  for (const line of bill.lines) {
    const found = stock.find(
      ({ goodsDTO, houseDTO }) => goodsDTO?.id === line.goodsDTO?.id && houseDTO?.id === line.houseDTO?.id,
    )
    if (!found) continue
    const { storeAmount, assistUnitOrderAmount } = found
    bill.showFound(line, { storeAmount: round(storeAmount), assistUnitOrderAmount })
  }
  if (stock.length) await $qyToast.success('显示库存成功')
}

export function actions(): ActionRow<Bill>[] {
  const usual = j4Actions(shopOrder)
  return [
    usual.save,
    usual.remove,
    { ...usual.audit, steps: auditSteps },
    {
      ...usual.unaudit,
      shown: ({ billState, reCheckState, assignState }) =>
        billState === 1 && [0, 2].includes(reCheckState ?? -1) && assignState === 0,
    },
    {
      ...usual.recheck,
      type: 'primary',
      shown: ({ billState, reCheckState }) => billState === 1 && reCheckState === 0,
    },
    { ...usual.unRecheck, shown: ({ reCheckState }) => reCheckState === 1 },
    {
      text: '复制',
      type: 'primary',
      right: 'copy',
      steps: [ask('确定要复制该单据吗?'), refuseEmpty, copy(requests.copy), say('复制成功')],
    },
    {
      text: '存为常订品项方案',
      type: 'primary',
      right: 'oftenGoodsPlan',
      shown: ({ billState }) => billState === 0 && !inEdition('ED_OLIVE'),
      decides: false,
      steps: [refuseEmpty, savePlan(shopOrder, BILL_TYPE)],
    },
    {
      text: '显示库存',
      type: 'primary',
      right: 'storeShow',
      shown: (header) => isAtStage(header, '-3', '-1', '0'),
      decides: false,
      steps: [refuseEmpty, showStock],
    },
    usual.submit,
    usual.withdraw,
    usual.agree,
    usual.refuse,
  ]
}
