import { $qyApi } from '@/server'
import { findClasses } from '@/bill-common/cloud/cloudLookups'
import { lineOfGoods, type FlatGoods } from '@/bill-common/cloud/goodsLine'
import type { House } from '@/bill-common/lines'
import type { PickerDefinition } from '@/bill-common/goods-picker/usePicker'
import { centreIn, type CentreInHeader, type CentreInLine } from './family'
import { assistFollows, calculation, percentOf, toAssist } from './lineRules'

/** Goods as the server's pickers and scans give them. */
export interface DeliveredGoods extends FlatGoods {
  busPrice: number
  taxesPrice: number
  taxes: number
}

const toLine = (goods: DeliveredGoods): CentreInLine => ({
  ...lineOfGoods(goods),
  price: goods.busPrice,
  taxPrice: goods.taxesPrice,
  tax: percentOf(goods.taxes),
  inMoney: 0,
  inMoneyWithTax: 0,
  taxInMoney: 0,
})

/** The goods that the bill's supplier delivers to its centre, picked for one warehouse. */
export function goodsPicker(
  { rdcDTO, supplierDTO, businessDate }: CentreInHeader,
  house: House,
): PickerDefinition<CentreInLine> {
  const supplierId = supplierDTO?.id ?? ''

  return {
    amount: 'busUnitInAmount',
    mayDelete: () => centreIn.can('delDetail'),
    findClasses: () => findClasses(supplierId),
    findRows: ({ classId, keyword, start, size, loading }) =>
      $qyApi<DeliveredGoods[]>(
        'stockInBill4cld.getItemByClass',
        supplierId,
      )({
        loading,
        data: {
          start,
          size,
          paged: true,
          goodsTypeId: classId || null,
          supplierId,
          rdcId: rdcDTO?.id,
          inHouseId: house.id,
          workDate: businessDate,
          searchText: keyword,
        },
      }).then((goods) => goods.map(toLine)),
    changeAmount(row) {
      if (row.goodsDTO?.assistUnitFlag) {
        row.inAssistAmount = toAssist(row, assistFollows() ? row.busUnitInAmount : 1)
      }
    },
    changeUnit: (row, unit) => calculation.changeUnit(row, unit),
    settle: (row) => calculation.changeAmount(row),
    handBack: (line) => ({ ...line, inHouseDTO: line.inHouseDTO ?? house }),
  }
}
