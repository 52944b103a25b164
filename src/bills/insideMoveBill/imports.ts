import { isLive, liveLines, sentLines } from '@/bill-common/lines'
import { pickBoms, viewHeldBoms, type HeldBom } from '@/bill-common/recipes/boms'
import {
  chooseMerchant,
  pickDishes,
  sentDishes,
  viewHeldDishes,
  type HeldDish,
} from '@/bill-common/recipes/dishes'
import { takeMaterials } from '@/bill-common/recipes/materials'
import { round } from '@/bill-common/round'
import { writeExact } from '@/core/pure/exact'
import { readNumber, unitFactor } from '@/core/pure/numbers'
import { callApi, $qyHttp, userUrl } from '@/server'
import { money } from './lineMoney'
import type { Bill, Line } from './record'

// Products and dishes, which the server turns into lines of materials. The bill keeps the chosen ones as well.

interface Made {
  details?: Line[]
  billBom?: HeldBom[]
  billFood?: HeldDish[]
}

const sentWith = ({ header, lines }: Bill) => ({
  workDate: header.businessDate,
  houseId: header.outHouseDTO?.id,
  inHouseId: header.inHouseDTO?.id,
  outHouseId: header.outHouseDTO?.id,
  details: sentLines(liveLines(lines), 'goodsUUid'),
})

/** Takes over the server's lines. If the bill has only a deleted line of some goods, they get a new one. */
function takeLines(bill: Bill, { details = [] }: Made): void {
  const removed = bill.lines.filter((line) => !isLive(line))
  const held = takeMaterials(liveLines(bill.lines), details, {
    amount: 'busUnitInAmount',
    houseOf: () => undefined,
    take(line, total, { busUnitOutAmount, unitDTO, additional }) {
      const sent = readNumber(busUnitOutAmount) * unitFactor(unitDTO, line.unitDTO)
      writeExact(line, 'busUnitInAmount', total, round)
      Object.assign(line, { busUnitOutAmount: round(sent), additional: additional ?? line.additional })
      money.followAmount(line)
    },
  })
  bill.lines = [...held, ...removed]
}

export async function importBoms(bill: Bill): Promise<void> {
  const { header } = bill
  const { billBom = [], shopDTO } = header
  const url = userUrl('/insideMoveBillDetails', shopDTO?.id)
  await pickBoms({
    shopId: shopDTO?.id,
    url,
    fields: { type: 1, unitLimit: true },
    async take(bom) {
      const answer = await $qyHttp.requestPost<{ billBom?: Made[] }>({
        url,
        query: { m: 'inSideMoveBillBom' },
        reads: true,
        data: { ...sentWith(bill), bom, billBom },
      })
      const [made] = answer.billBom ?? []
      if (!made) return
      takeLines(bill, made)
      header.billBom = made.billBom ?? []
    },
  })
}

export async function importDishes(bill: Bill): Promise<void> {
  const { header } = bill
  const { billFood = [], shopDTO } = header
  const { id: merchantId } = await chooseMerchant()
  await pickDishes({
    shopId: shopDTO?.id,
    merchantId,
    classField: 'sType',
    keepsEmptied: true,
    async take(dishes) {
      const answer = await callApi<{ billBom?: Made[] }>('insideMoveBill.insideMoveBillFood', {
        data: { ...sentWith(bill), food: sentDishes(dishes), billFood },
      })
      const [made] = answer.billBom ?? []
      if (!made) return
      takeLines(bill, made)
      header.billFood = made.billFood ?? []
    },
  })
}

export const viewBoms = ({ header }: Bill): Promise<void> =>
  viewHeldBoms(header.billBom, { matchesCase: true })

export const viewDishes = ({ header }: Bill): Promise<void> => viewHeldDishes(header.billFood)
