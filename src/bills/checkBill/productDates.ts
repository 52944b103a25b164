import LineEditor from '@/bill-common/line-list/LineEditor.vue'
import { runSteps } from '@/bill-common/actions'
import { isLive } from '@/bill-common/lines'
import { openPopup } from '@/ui/popups/popups'
import { show } from '@/ui/rows/rows'
import { setDate } from '@/core/pure/dates'
import { $qyHttp, shopUrl } from '@/server'
import { store } from '@/core/state/store'
import { fallBackTo } from '@/ui/messages'
import { saveAtOnce } from './actions'
import type { Bill, Line } from './record'

interface Produced {
  produceDate?: number | null
  busUnitAmount?: number
}

/** Shows the production dates of surplus goods. Saves first: the server knows them only for stored counts. */
export async function viewProductDates(bill: Bill, { goodsDTO, batchCode }: Line): Promise<void> {
  await runSteps(bill, saveAtOnce)
  const line = bill.lines.find(
    (stored) =>
      isLive(stored) &&
      stored.goodsDTO?.id === goodsDTO?.id &&
      (stored.batchCode ?? '') === (batchCode ?? ''),
  )
  if (!line) return
  const { checkProduces = [] } = await $qyHttp
    .requestPost<{ checkProduces?: Produced[] }>({
      url: shopUrl(`/checkbills/users/${store.loginer.loginerId}/detailId/${line.id}`),
      query: { m: 'getProduceDetailList' },
      reads: true,
    })
    .catch(fallBackTo({ checkProduces: [] }))
  await openPopup(LineEditor, {
    title: `${goodsDTO?.code}-${goodsDTO?.name}`,
    line: {},
    rows: checkProduces.flatMap(({ produceDate, busUnitAmount }) => [
      show(typeof produceDate === 'number' ? setDate(produceDate) : '', () => ''),
      show('盘盈数量', () => busUnitAmount),
    ]),
    disabled: true,
    isBare: true,
  })
}
