import { runSteps } from '@/bill-common/actions'
import { pickGoods } from '@/bill-common/goods-picker/pickGoods'
import type { PickerDefinition } from '@/bill-common/goods-picker/usePicker'
import { j4Picker, offeredRow } from '@/bill-common/j4/lines/j4Picker'
import { findPickedUnits } from '@/bill-common/j4/lookups'
import { weighedLocks } from '@/bill-common/j4/lines/weighedLocks'
import { $qyHttp, userUrl } from '@/server'
import { scanIntoPicker } from './codes'
import { checkHeader } from './headerRows'
import { money } from './lineMoney'
import { amount } from './lineRules'
import type { Bill, Header, Line } from './record'

/** Goods without a price come without a tax rate, too: both start at 0. */
const priceRow = (row: Line): Line =>
  row.sendTaxes == null ? { ...row, price: 0, sendTaxes: 0, taxPrice: 0 } : row

/** Picks goods that the bill's warehouse offers to its customer. */
function salePicker(header: Header): PickerDefinition<Line> {
  const shopId = header.shopDTO?.id
  const url = userUrl(`/salesoutbilldetails/${header.customerDTO?.id}`, shopId)
  const body = { shopId, houseId: header.houseDTO?.id, workDate: header.businessDate }

  const find = (code: string, classId: string | number) =>
    $qyHttp
      .requestPost<{ billAndDetails?: Line[] }>({
        url: `${url}/barCode/${encodeURIComponent(code)}`,
        data: { goodsTypeId: classId || null, ...body },
        reads: true,
      })
      .then(({ billAndDetails: [line] = [] }) => line && priceRow(offeredRow(line)))

  return j4Picker<Line>({
    amount,
    money,
    locks: weighedLocks,
    classesOf: shopId,
    url,
    body,
    classField: 'goodsTypeId',
    noText: '',
    prepareRow: priceRow,
    findUnits: findPickedUnits,
    assistIsAside: true,
    tellsDeleted: true,
    scan: scanIntoPicker({ header, find }),
  })
}

export async function addLines(bill: Bill): Promise<void> {
  await runSteps(bill, [checkHeader])
  bill.lines = await pickGoods(bill.lines, salePicker(bill.header))
}
