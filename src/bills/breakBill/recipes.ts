import { runSteps } from '@/bill-common/actions'
import type { Named } from '@/bill-common/family'
import { issueLossMoney } from '@/bill-common/j4/issueLoss/issueLossMoney'
import { stockHouses } from '@/bill-common/j4/lines/stockPicker'
import { editHouses, type EditedHouses } from '@/bill-common/line-list/linePopups'
import type { BillLine, House } from '@/bill-common/lines'
import { bomCell, bomLines, pickBoms, viewHeldBoms, type HeldBom } from '@/bill-common/recipes/boms'
import {
  chooseMerchant,
  dishCell,
  dishLines,
  pickDishes,
  sentDishes,
  viewHeldDishes,
  type HeldDish,
} from '@/bill-common/recipes/dishes'
import { linesToAddTo, takeMaterials } from '@/bill-common/recipes/materials'
import { round } from '@/bill-common/round'
import { callApi, $qyHttp, shopUrl } from '@/server'
import { checkHeader } from './addLines'
import { houseOf, type Bill, type Line } from './record'

// Losses entered as BOM products or dishes. The server turns them into lines of materials; the bill keeps the chosen
// products and dishes as well.

const emptyAmount = '请填写报损数量!'
const houseOfRecord = ({ house }: { house?: House | null }) => house

/** Asks for the warehouse that products or dishes are taken from. Lists the earlier ones by warehouse. */
async function chooseHouse<Recipe extends BillLine & { house?: House | null }>(
  bill: Bill,
  held: readonly Recipe[],
  more: Pick<EditedHouses<Recipe>, 'title' | 'cell' | 'take'>,
): Promise<House | undefined> {
  await runSteps(bill, [checkHeader])
  const lookup = stockHouses(bill.header.shopDTO?.id)
  const { house } = await editHouses(held, { addText: '添加仓库', houseOf: houseOfRecord, lookup, ...more })
  return house
}

/** The server's answer: all lines of the bill with their new totals, and all products and dishes chosen so far. */
interface Made {
  details?: Line[] | null
  billBom?: HeldBom[] | null
  billFood?: HeldDish[] | null
}

const sentWith = ({ header, lines }: Bill, house: House) => ({
  houseId: house.id,
  workDate: header.businessDate,
  details: linesToAddTo(lines, 'busUnitOutAmount'),
})

function takeLines(bill: Bill, { details }: Made): void {
  bill.lines = takeMaterials(bill.lines, details ?? [], {
    amount: 'busUnitOutAmount',
    houseOf,
    take(line, total, { additional }) {
      Object.assign(line, { busUnitOutAmount: round(total), additional })
      issueLossMoney.followAmount(line)
    },
  })
}

export async function addBoms(bill: Bill): Promise<void> {
  const { header } = bill
  const { billBom = [] } = header
  const house = await chooseHouse(bill, bomLines(billBom), { title: '编辑按BOM报损明细', cell: bomCell })
  if (!house) return

  const shopId = header.shopDTO?.id
  const url = shopUrl('/breakBills/details', shopId)
  await pickBoms({
    shopId,
    url,
    emptyAmount,
    async take(bom) {
      const { billBom: [made = {}] = [] } = await $qyHttp.requestPost<{ billBom?: Made[] }>({
        url,
        query: { m: 'breakBillBom' },
        reads: true,
        data: { ...sentWith(bill, house), bom, billBom },
      })
      for (const { additional } of made.details ?? []) {
        if (additional) additional.assistUnitAmount = round(additional.assistUnitAmount)
      }
      takeLines(bill, made)
      header.billBom = made.billBom ?? billBom
    },
  })
}

export async function addDishes(bill: Bill): Promise<void> {
  const { header } = bill
  const { billFood = [] } = header
  let merchant: Named = {}
  const house = await chooseHouse(bill, dishLines(billFood), {
    title: '编辑按菜品报损明细',
    cell: dishCell,
    async take(edit) {
      if (edit.house) merchant = await chooseMerchant()
      return edit
    },
  })
  if (!house) return

  await pickDishes({
    shopId: header.shopDTO?.id,
    merchantId: merchant.id,
    classField: 'sTypeId',
    emptyAmount,
    async take(dishes) {
      const food = sentDishes(dishes).map((dish) => ({ ...dish, house: { id: house.id, name: house.name } }))
      const { billBom: [made = {}] = [] } = await callApi<{ billBom?: Made[] }>('breakBill.breakBillFood', {
        data: { ...sentWith(bill, house), food, billFood },
      })
      takeLines(bill, made)
      header.billFood = made.billFood ?? billFood
    },
  })
}

export const viewBoms = ({ header }: Bill): Promise<void> =>
  viewHeldBoms(header.billBom, { title: '搜索成品BOM', houseOf: houseOfRecord })

export const viewDishes = ({ header }: Bill): Promise<void> =>
  viewHeldDishes(header.billFood, { houseOf: houseOfRecord })
