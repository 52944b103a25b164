import { $qyCalculation, type CloudLineCalculator } from '@/core/state/calculation'
import { findClasses } from '@/bill-common/cloud/cloudLookups'
import { amountRow, assistRow, leaveAmount } from '@/bill-common/cloud/inBoundCell'
import {
  goodsQuery,
  inBoundLinesOf,
  toAssist,
  type DeliveredGoods,
  type InBoundLine,
} from '@/bill-common/cloud/inBoundLine'
import { chooseSearchedUnit, type Searched } from '@/bill-common/cloud/inBoundLines'
import { moneyRows } from '@/bill-common/cloud/moneyRows'
import type { PickerDefinition } from '@/bill-common/goods-picker/usePicker'
import { specRow, type CellDefinition } from '@/bill-common/line-list/cell'
import { editLine } from '@/bill-common/line-list/linePopups'
import type { House } from '@/bill-common/lines'
import { show, type Row } from '@/ui/rows/rows'
import { callApi } from '@/server'
import { stockOrderBill4cld, isHandMade, taxMode, type Bill, type Header } from './family'

const plain = $qyCalculation('stockOrderBill4cld')
/** Calculates the tax in the way that the user's rights determine. */
export const calculation: CloudLineCalculator = {
  ...plain,
  changePrice: (line) => plain.changePrice(line, taxMode()),
  changePriceWithTax: (line) => plain.changePriceWithTax(line, taxMode()),
  changeMoney: (line) => plain.changeMoney(line, taxMode()),
  changeMoneyWithTax: (line) => plain.changeMoneyWithTax(line, taxMode()),
  changeTaxes: (line) => plain.changeTaxes(line, taxMode()),
  changeUnit: (line, unit) => plain.changeUnit(line, unit, taxMode()),
}

/** Recalculates the second amount from the first. A change of the unit doesn't call it. */
export function followAssist(line: InBoundLine): void {
  if (line.goodsDTO?.assistUnitFlag) line.inAssistAmount = toAssist(line, line.busUnitInAmount)
}

function editorRows(canTax: () => boolean): Row<InBoundLine>[] {
  const { money, price, rate } = moneyRows<InBoundLine>(calculation, {
    seesMoney: () => stockOrderBill4cld.can('canSeeMoney'),
    canPrice: ({ canChangePriceFlag }) =>
      Boolean(canChangePriceFlag) && stockOrderBill4cld.can('allowModifyMoney'),
    canTax,
  })

  return [
    show('申购数量', ({ parentAmount }) => parentAmount || 0),
    price('非税单价', 'price', 'changePrice'),
    price('非税金额', 'inMoney', 'changeMoney'),
    rate,
    price('含税单价', 'taxPrice', 'changePriceWithTax'),
    price('含税金额', 'inMoneyWithTax', 'changeMoneyWithTax'),
    money('税额', ({ taxInMoney }) => taxInMoney),
    show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
    { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注' },
  ]
}

/** The cell of a line. `searched` is the text of the line search, which ignores the supplier's settings. */
export function lineCell(bill: Bill, searched?: Searched): CellDefinition<InBoundLine> {
  const canChangeTax = () => {
    const { id, hsmSupplierDTO, supplierDTO } = bill.header
    return !searched && Boolean((id ? hsmSupplierDTO : supplierDTO)?.editTaxesFlag)
  }

  return {
    rows: [
      specRow('规格：'),
      amountRow({
        change: followAssist,
        // An order made from other bills keeps their units, except in the line search.
        fixedUnit: () => !searched && Boolean(bill.id) && !isHandMade(bill.header),
        changeUnit: async (line) => calculation.changeUnit(line, await chooseSearchedUnit(line, searched)),
      }),
      assistRow,
    ],
    leave: leaveAmount(calculation),
    edit: (line) => editLine(line, editorRows(canChangeTax), !bill.isEditable()),
  }
}

/** Picks goods that the supplier delivers to one warehouse of the centre. */
export const goodsPicker = (header: Header, house: House): PickerDefinition<InBoundLine> => ({
  amount: 'busUnitInAmount',
  mayDelete: () => stockOrderBill4cld.can('delDetail'),
  findClasses: () => findClasses(header.supplierDTO?.id),
  findRows: (query) =>
    callApi<DeliveredGoods[]>('stockOrderBill4cld.getItemByClass', undefined, {
      loading: query.loading,
      data: { ...goodsQuery(query, header, house), supplierId: header.supplierDTO?.id, houseId: house.id },
    }).then(inBoundLinesOf),
  changeAmount(row) {
    if (row.assistUnit !== '' || row.assistUnitFlag) row.inAssistAmount = toAssist(row, row.busUnitInAmount)
  },
  changeUnit: (row, unit) => calculation.changeUnit(row, unit),
  settle: (row) => calculation.changeAmount(row),
  handBack: (line) => ({ ...line, inHouseDTO: line.inHouseDTO ?? house }),
})
