import { deepCopy } from '@/core/pure/records'
import { $qyCalculation } from '@/core/state/calculation'
import { store } from '@/core/state/store'
import { appendedOnly } from '@/bill-common/cloud/appendedOnly'
import { amountRow, assistRow, leaveAmount, repairAmounts } from '@/bill-common/cloud/inBoundCell'
import { toAssist } from '@/bill-common/cloud/inBoundLine'
import { chooseSearchedUnit, type Searched } from '@/bill-common/cloud/inBoundLines'
import { moneyRows } from '@/bill-common/cloud/moneyRows'
import { specRow, type CellDefinition } from '@/bill-common/line-list/cell'
import { editLine, weighLine } from '@/bill-common/line-list/linePopups'
import { areEdited } from '@/bill-common/line-list/search'
import { markEdited } from '@/bill-common/lines'
import { dateRow, show, type Row } from '@/ui/rows/rows'
import { stockInBill4cld, isHandMade, type Bill, type Line } from './family'

export const calculation = $qyCalculation('stockInBill4cld')

export const assistFollows = (): boolean =>
  String(store.systemParamsCld.stockIn_assistUnitSynchroFlag) === '0'

export function followAssist(line: Line): void {
  if (line.goodsDTO?.assistUnitFlag && assistFollows()) {
    line.inAssistAmount = toAssist(line, line.busUnitInAmount)
  }
}

function editorRows(canChangeTax: () => boolean): Row<Line>[] {
  const { money, price, rate, gift } = moneyRows<Line>(calculation, {
    seesMoney: () => stockInBill4cld.can('canSeeMoney'),
    canPrice: ({ canChangePriceFlag }) => Boolean(canChangePriceFlag),
    canTax: ({ canChangeTaxFlag }) => Boolean(canChangeTaxFlag) && canChangeTax(),
  })

  return [
    show('申购数量', ({ parentAmount }) => parentAmount || 0),
    price('非税单价', 'price', 'changePrice'),
    price('不含运费非税金额', 'noTransMoney', 'changeMoney'),
    rate,
    price('含税单价', 'taxPrice', 'changePriceWithTax'),
    price('不含运费含税金额', 'noTransInTaxesMoney', 'changeMoneyWithTax'),
    money('非税金额', ({ inMoney }) => inMoney),
    money('含税金额', ({ inMoneyWithTax }) => inMoneyWithTax),
    money('税额', ({ taxInMoney }) => taxInMoney),
    show('订单数量', ({ inBusPlanAmount }) => inBusPlanAmount || 0),
    money('订单单价', ({ inPlanPrice }) => inPlanPrice || 0),
    show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
    gift,
    money('运费金额', ({ transMoney }) => transMoney),
    { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注' },
    dateRow({ label: '生产日期', field: 'makeTime', disabled: ({ goodsDTO }) => !goodsDTO?.expFlag }),
  ]
}

export const lineLocks = appendedOnly<Line>(({ father }) => father)

/**
 * The cell of a line, in the bill or in the line search. `searched` is the search text: if it is a bar code, it
 * determines the unit. The search ignores the bill's date and supplier.
 */
export function lineCell(bill: Bill, searched?: Searched): CellDefinition<Line> {
  const canChangeTax = () => {
    const { id, hsmSupplierDTO, supplierDTO } = bill.header
    return !searched && Boolean((id ? hsmSupplierDTO : supplierDTO)?.editTaxesFlag)
  }

  /** Corrects amounts of 0. Outside the search, only bills made by hand need that. */
  function checkAmounts(line: Line): void {
    if (searched || isHandMade(bill.header)) repairAmounts(line)
  }

  return {
    locks: lineLocks,
    rows: [
      specRow('规格：'),
      amountRow({
        change: followAssist,
        async changeUnit(line) {
          calculation.changeUnit(line, await chooseSearchedUnit(line, searched))
          followAssist(line)
        },
      }),
      {
        label: '订单数量：',
        text: ({ inBusPlanAmount, unitDTO }) => `${inBusPlanAmount || 0} ${unitDTO?.name ?? ''}`,
        shown: () => Boolean(searched),
      },
      assistRow,
    ],
    mark: ({ scanFlag }) => scanFlag === 1 && '已扫码',
    leave: leaveAmount(calculation, checkAmounts),
    async edit(line) {
      const { makeTime } = line
      if (!searched) line.makeTime ||= bill.header.businessDate
      const shown = deepCopy(line)
      let isSaved = false
      await editLine(line, editorRows(canChangeTax), !bill.isEditable('editor'), () => (isSaved = true))
      // The preset production date is no change if the user has only looked at the line.
      if (!isSaved && !areEdited([shown], [line])) line.makeTime = makeTime
    },
    async weigh(line) {
      line.busUnitInAmount = calculation.computeAmountByWeight(await weighLine(line), line)
      followAssist(line)
      markEdited(line)
      checkAmounts(line)
      calculation.changeAmount(line)
    },
  }
}
