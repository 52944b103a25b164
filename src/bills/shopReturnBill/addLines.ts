import { runSteps } from '@/bill-common/actions'
import type { PickerDefinition } from '@/bill-common/goods-picker/usePicker'
import { j4Picker } from '@/bill-common/j4/lines/j4Picker'
import { findHouses, findPickedOrderUnits } from '@/bill-common/j4/lookups'
import { houseOf, type ReturnLine } from '@/bill-common/j4/returns/returnLine'
import { fillHouse } from '@/bill-common/line-list/fillHouse'
import type { House } from '@/bill-common/lines'
import { $qySysAuth } from '@/core/state/auth'
import { userUrl } from '@/server'
import { money } from './family'
import { checkHeader } from './headerRows'
import { lineCell, lineLocks } from './lineRules'
import type { Bill } from './record'

/** Picks the supplier's goods from one warehouse. They start without a price: the refund isn't known yet. */
function stockOf(bill: Bill, house: House): PickerDefinition<ReturnLine> {
  const { shopDTO, supplierDTO, businessDate } = bill.header
  const shopId = shopDTO?.id
  return j4Picker<ReturnLine>({
    amount: 'busUnitOutAmount',
    money,
    locks: lineLocks(bill),
    classesOf: shopId,
    url: userUrl('/stockindetails', shopId),
    body: {
      houseId: house.id,
      supplierId: supplierDTO?.id,
      workDate: businessDate,
      type: 0,
      unitLimit: true,
      shopId,
    },
    classField: 'goodsTypeId',
    prepareRow: (row) => ({ ...row, price: 0, taxPrice: 0 }),
    findUnits: (row) => findPickedOrderUnits(row, shopId),
    fixedUnits: !$qySysAuth('stockOrderBill.sysstockordermodifyunit'),
    assistIsAside: true,
    tellsDeleted: true,
    handBack: (line) => ({ ...line, outHouseDTO: line.outHouseDTO ?? { ...house } }),
  })
}

/** Lets the user pick goods to return, warehouse by warehouse. */
export async function addLines(bill: Bill): Promise<void> {
  await runSteps(bill, [checkHeader])
  const { shopDTO } = bill.header
  await fillHouse(bill, {
    title: '编辑采购退货单明细',
    addText: '添加仓库',
    houseOf,
    cell: lineCell(bill),
    canDelete: true,
    lookup: {
      title: '仓库检索',
      find: (keyword, paging) => findHouses(keyword, shopDTO?.id, paging),
    },
    picker: (house) => stockOf(bill, house),
  })
}
