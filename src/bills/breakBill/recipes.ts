import { runSteps } from '@/bill-common/actions'
import { answerOf } from '@/bill-common/answerOf'
import type { Named } from '@/bill-common/family'
import { issueLossMoney } from '@/bill-common/j4/issueLossMoney'
import { stockHouses } from '@/bill-common/j4/stockPicker'
import { editHouses, searchLines } from '@/bill-common/line-list/linePopups'
import type { House } from '@/bill-common/lines'
import { bomCell, bomLines, pickBoms, type HeldBom } from '@/bill-common/recipes/boms'
import {
  chooseMerchant,
  dishCell,
  dishLines,
  pickDishes,
  sentDishes,
  type HeldDish,
} from '@/bill-common/recipes/dishes'
import { takeMaterials } from '@/bill-common/recipes/materials'
import { refuse } from '@/bill-common/refuse'
import { round } from '@/bill-common/round'
import { $qyApi, $qyBaseApi, $qyHttp } from '@/server'
import { checkHeader } from './addLines'
import { houseOf, type LossBill, type LossLine } from './record'

// Lost products and dishes: the server makes lines of their materials, and the bill keeps what was chosen.

const emptyAmount = '请填写报损数量!'
const houseOfRecord = ({ house }: { house?: House | null }) => house

/** All lines of the bill with their new totals, and all that was ever chosen for it. */
interface Made {
  details?: LossLine[] | null
  billBom?: HeldBom[] | null
  billFood?: HeldDish[] | null
}

const sentWith = ({ header, lines }: LossBill, house: House) => ({
  houseId: house.id,
  workDate: header.businessDate,
  details: lines,
})

function takeLines(bill: LossBill, { details }: Made): void {
  bill.lines = takeMaterials(bill.lines, details ?? [], {
    amount: 'busUnitOutAmount',
    houseOf,
    take(line, total, { additional }) {
      Object.assign(line, { busUnitOutAmount: round(total), additional })
      issueLossMoney.followAmount(line)
    },
  })
}

export async function addBoms(bill: LossBill): Promise<void> {
  await runSteps(bill, [checkHeader])
  const { header } = bill
  const { billBom = [] } = header
  const shopId = header.shopDTO?.id
  const { house } = await editHouses(bomLines(billBom), {
    title: '编辑按BOM报损明细',
    addText: '添加仓库',
    houseOf: houseOfRecord,
    cell: bomCell,
    lookup: stockHouses(shopId),
  })
  if (!house) return

  const url = `${$qyBaseApi.url}/accounts/${shopId}/breakBills/details`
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

export async function addDishes(bill: LossBill): Promise<void> {
  await runSteps(bill, [checkHeader])
  const { header } = bill
  const { billFood = [] } = header
  const shopId = header.shopDTO?.id
  let merchant: Named = {}
  const { house } = await editHouses(dishLines(billFood), {
    title: '编辑按菜品报损明细',
    addText: '添加仓库',
    houseOf: houseOfRecord,
    cell: dishCell,
    lookup: stockHouses(shopId),
    async take(edit) {
      if (edit.house) merchant = await chooseMerchant()
      return edit
    },
  })
  if (!house) return

  await pickDishes({
    shopId,
    merchantId: merchant.id,
    classField: 'sTypeId',
    emptyAmount,
    async take(dishes) {
      const food = sentDishes(dishes).map((dish) => ({ ...dish, house: { id: house.id, name: house.name } }))
      const { billBom: [made = {}] = [] } = await answerOf(
        $qyApi<{ billBom?: Made[] }>('breakBill.breakBillFood')({
          data: { ...sentWith(bill, house), food, billFood },
        }),
      )
      takeLines(bill, made)
      header.billFood = made.billFood ?? billFood
    },
  })
}

export async function viewBoms({ header: { billBom = [] } }: LossBill): Promise<void> {
  if (!billBom.length) refuse('没有已导入的BOM数据！')
  const title = '搜索成品BOM'
  await searchLines(bomLines(billBom), { title, cell: bomCell, houseOf: houseOfRecord, disabled: true })
}

export async function viewDishes({ header: { billFood = [] } }: LossBill): Promise<void> {
  if (!billFood.length) refuse('没有已导入的菜品数据！')
  const title = '搜索菜品'
  const fields = 'code,name'
  await searchLines(dishLines(billFood), {
    title,
    fields,
    cell: dishCell,
    houseOf: houseOfRecord,
    disabled: true,
  })
}
