import { searchLines } from '@/bill-common/line-list/linePopups'
import { liveLines, markEdited, sentLines } from '@/bill-common/lines'
import { bomCell, bomLines, pickBoms, type HeldBom } from '@/bill-common/recipes/boms'
import { readNumber } from '@/core/pure/numbers'
import { $qyBaseApi, $qyHttp } from '@/server'
import { newLine, roundLine } from './counting'
import type { Bill, Header, Line } from './record'
import { ofGoods } from './scanning'

/** The sent lines with what was counted by now, new ones, and all products that were ever counted. */
interface Counted {
  details?: Line[] | null
  billBom?: HeldBom[] | null
}

const counts = ['checkUnitAmount', 'assistUnitAmount'] as const

/** Takes over what the server has counted of products. All lines come back, also those that have no part in it. */
export function takeCounted(lines: Line[], counted: readonly Line[], header: Header): void {
  for (const material of counted) {
    const [line] = ofGoods(liveLines(lines), material)
    if (!line) {
      roundLine(material)
      lines.push(newLine(material, header))
    } else if (counts.some((field) => readNumber(line[field]) !== readNumber(material[field]))) {
      for (const field of counts) line[field] = material[field]
      markEdited(line)
      roundLine(line)
    }
  }
}

/** Counts finished products: the server knows what they are made of. */
export async function countByBom(bill: Bill): Promise<void> {
  const { header } = bill
  const { shopDTO, houseDTO, businessDate, billBom = [] } = header
  const url = `${$qyBaseApi.url}/accounts/${shopDTO?.id}/checkbills/${bill.id}/details`
  await pickBoms({
    shopId: shopDTO?.id,
    url,
    async take(bom) {
      const details = sentLines(liveLines(bill.lines), 'goodsUUid')
      const answer = await $qyHttp.requestPost<{ billBom?: Counted[] }>({
        url,
        query: { m: 'checkBillBom' },
        reads: true,
        data: { houseId: houseDTO?.id, workDate: businessDate, bom, details, billBom },
      })
      const made = answer.billBom?.[0]
      takeCounted(bill.lines, made?.details ?? [], header)
      header.billBom = made?.billBom ?? billBom
    },
  })
}

export const viewBoms = ({ header: { billBom = [] } }: Bill): Promise<unknown> =>
  searchLines(bomLines(billBom), { cell: bomCell, disabled: true })
