import { callApi } from '@/server'
import { findClasses } from '@/bill-common/cloud/cloudLookups'
import { goodsQuery, inBoundLinesOf, toAssist, type DeliveredGoods } from '@/bill-common/cloud/inBoundLine'
import type { House } from '@/bill-common/lines'
import type { PickerDefinition } from '@/bill-common/goods-picker/usePicker'
import { stockInBill4cld, type Header, type Line } from './family'
import { assistFollows, calculation, followAssist, lineLocks } from './lineRules'

/** Picks goods that the bill's supplier delivers to one warehouse of the centre. */
export function goodsPicker(header: Header, house: House): PickerDefinition<Line> {
  const supplierId = header.supplierDTO?.id ?? ''

  return {
    amount: 'busUnitInAmount',
    mayDelete: () => stockInBill4cld.can('delDetail'),
    locks: lineLocks,
    findClasses: () => findClasses(supplierId),
    findRows: (query) =>
      callApi<DeliveredGoods[]>('stockInBill4cld.getItemByClass', supplierId, {
        loading: query.loading,
        data: { ...goodsQuery(query, header, house), supplierId },
      }).then(inBoundLinesOf),
    changeAmount(row) {
      if (row.goodsDTO?.assistUnitFlag) {
        row.inAssistAmount = toAssist(row, assistFollows() ? row.busUnitInAmount : 1)
      }
    },
    changeUnit(row, unit) {
      calculation.changeUnit(row, unit)
      followAssist(row)
    },
    settle: (row) => calculation.changeAmount(row),
    handBack: (line) => ({ ...line, inHouseDTO: line.inHouseDTO ?? house }),
  }
}
