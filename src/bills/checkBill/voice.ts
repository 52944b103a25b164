import { setDateTime } from '@/core/pure/dates'
import { refuseLockedAmount } from '@/bill-common/line-list/lineLocks'
import { weighedLocks } from '@/bill-common/j4/lines/weighedLocks'
import { liveLines } from '@/bill-common/lines'
import { openPopup } from '@/ui/popups/popups'
import { readNumber } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import { $qyBaseApi, $qyHttp } from '@/server'
import { newLine } from './counting'
import { unitOf, type Bill, type Header, type Line } from './record'
import { addCount, ofGoods } from './scanning'
import VoicePage from './VoicePage.vue'

/** Has the server interpret a recording. Returns lines of the named goods with their counts. */
async function recognise({ header, id }: Bill, fileFullPath: string): Promise<Line[]> {
  const { shopDTO, planId, houseDTO, businessDate } = header
  const answer = await $qyHttp.fileTransfer({
    url: `${$qyBaseApi.url}/upload/shops/${shopDTO?.id}/users/${store.loginer.loginerId}/checkId/${id}/checkbills`,
    fileFullPath,
    params: {
      checkPlanId: planId ?? '',
      houseId: houseDTO?.id ?? '',
      checkDate: businessDate ? setDateTime(businessDate) : '',
    },
  })
  return (answer as { checkBillDetails?: Line[] } | undefined)?.checkBillDetails ?? []
}

const sameBatch = (one: Line, other: Line, header: Header) =>
  header.hasSumBatch || !other.batchCode || one.batchCode === other.batchCode

/** Adds up goods that a recording names several times. */
function joinSpoken(spoken: readonly Line[], header: Header): Line[] {
  const joined: Line[] = []
  for (const said of spoken) {
    const known = ofGoods(joined, said).find((line) => sameBatch(line, said, header))
    if (!known) joined.push({ ...said })
    else {
      for (const field of ['busUnitAmount', 'checkUnitAmount'] as const) {
        addCount(known, said[unitOf[field]], header, readNumber(said[field]))
      }
    }
  }
  return joined
}

/** Replaces the bill's lines of the named goods, and moves them to the end. */
export function takeSpoken(lines: Line[], spoken: readonly Line[], header: Header): void {
  const heldOf = (said: Line) => ofGoods(liveLines(lines), said).find((line) => sameBatch(line, said, header))
  for (const said of spoken) {
    const held = heldOf(said)
    if (held) refuseLockedAmount(weighedLocks, held)
  }
  for (const said of joinSpoken(spoken, header)) {
    const held = heldOf(said)
    if (held) lines.splice(lines.indexOf(held), 1)
    const line = newLine({ ...held, ...said }, header)
    lines.push(held?.id ? { ...line, id: held.id, uuid: held.uuid, changeType: 'edit' } : line)
  }
}

export const countByVoice = (bill: Bill): Promise<unknown> =>
  openPopup(VoicePage, {
    recognise: (file) => recognise(bill, file),
    take: (lines) => takeSpoken(bill.lines, lines, bill.header),
  })
