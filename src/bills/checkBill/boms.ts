import { searchLines } from '@/bill-common/line-list/linePopups'
import { liveLines, markEdited, sentLines } from '@/bill-common/lines'
import { bomCell, bomLines, pickBoms, type HeldBom } from '@/bill-common/recipes/boms'
import { readNumber } from '@/core/pure/numbers'
import { $qyBaseApi, $qyHttp } from '@/server'
import { newLine, roundLine } from './counting'
import type { Bill, Header, Line } from './record'
import { ofGoods } from './scanning'

/** The server's answer: the sent lines with their new amounts, new lines, and all products counted so far. */
interface Counted {
  details?: Line[] | null
  billBom?: HeldBom[] | null
}

const counts = ['checkUnitAmount', 'assistUnitAmount'] as const

/** Takes over the amounts that the server has calculated from products. It returns all lines, even unaffected ones. */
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

/** Counts finished products. The server knows their materials. */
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
