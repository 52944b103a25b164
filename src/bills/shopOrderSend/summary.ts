import { readNumber } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import { inEdition } from '@/bill-common/editions'
import { giveOrder, type OrderAnswer } from '@/bill-common/dispatch/giveOrder'
import { sentValue, type J4Form } from '@/bill-common/j4/j4List'
import { editLineCopy } from '@/bill-common/line-list/linePopups'
import type { TickedLine } from '@/bill-common/line-list/useTicks'
import { openPopup } from '@/ui/popups/popups'
import TextQuestion from '@/ui/popups/TextQuestion.vue'
import { refuse } from '@/bill-common/refuse'
import { rightsOf } from '@/bill-common/rightsOf'
import { round } from '@/bill-common/round'
import { show, type Row } from '@/ui/rows/rows'
import { callApi } from '@/server'
import { $qyToast, showConfirm } from '@/ui/messages'

export const { can, isOn } = rightsOf('shopOrderSend')

/** The total that all stores have ordered of some goods in one unit. */
export interface Summary extends TickedLine {
  id: string
  /** The ordered amount, the amount to dispatch, and the stock. */
  onum?: number
  snum?: number
  knum?: number
  /** The amount on its way to the centre. */
  sendTypeAmount?: number
  /** The name of the second unit, and the first two totals in it. */
  assistUnit?: string
  assistUnitOnum?: number
  assistUnitSnum?: number
  /** 0: everything ordered is dispatched. */
  isEquals?: number
}

const showsOnTheWay = () => isOn('SysShowZtAmount') && inEdition('ED_BIRCH')
const hasSecondUnit = ({ assistUnit }: Summary) =>
  Boolean(store.systemParams.sysOpenAssistUnitAmount && assistUnit)

/** True if there are more figures than fit on the card. */
export const hasFigures = (summary: Summary) => hasSecondUnit(summary) || showsOnTheWay()

const figureRows: Row<Summary>[] = [
  {
    ...show('订货汇总辅助数', ({ assistUnitOnum, assistUnit }) => `${round(assistUnitOnum)} ${assistUnit}`),
    shown: hasSecondUnit,
  },
  {
    ...show('分派汇总辅助数', ({ assistUnitSnum, assistUnit }) => `${round(assistUnitSnum)} ${assistUnit}`),
    shown: hasSecondUnit,
  },
  { ...show('在途数', ({ sendTypeAmount }) => round(sendTypeAmount)), shown: showsOnTheWay },
  {
    ...show('理论库存数', ({ sendTypeAmount, knum }) => round(readNumber(sendTypeAmount) + readNumber(knum))),
    shown: () => showsOnTheWay() && isOn('shopOrderSend4Amount'),
  },
]

export const showFigures = (summary: Summary) =>
  editLineCopy(summary, figureRows, { disabled: true, isBare: true })

/** Asks before goods are excluded from dispatch for good. Returns the reason, if the centre requires one. */
export async function askToGiveUp(question: string): Promise<string | undefined> {
  if (!isOn('SysNoSendReason')) {
    await showConfirm({ message: question })
    return undefined
  }
  const reason = {
    title: '不分派',
    label: '选择不分派后，该品项则不能继续分派，是否继续？',
    placeholder: '请输入不分派原因',
    maxlength: 500,
  }
  return openPopup(TextQuestion, reason, { shape: 'box' })
}

interface Summaries {
  filter: J4Form
  ticked: () => Summary[]
  lookAgain: (figures: readonly (keyof Summary)[]) => Promise<void>
  readAnew: () => Promise<void>
}

const sentSummaries = (summaries: readonly Summary[]) => summaries.map(({ uuid: _, ...summary }) => summary)

function tickedOr(message: string, { ticked }: Summaries): Summary[] {
  const summaries = ticked()
  return summaries.length ? summaries : refuse(message, 'fail')
}

/** The figures that the user decides about. Stock isn't one of them: it changes all the time. */
const decisive = ['onum', 'snum', 'assistUnitOnum', 'assistUnitSnum'] as const

/** Returns the fields that all orders to the server share. Filters without a choice are sent as "". */
function placeOf(filter: J4Form) {
  const idOf = (field: string) => (field in filter ? (sentValue(filter[field]) ?? '') : undefined)
  const place = {
    centerId: idOf('shopId'),
    propId: idOf('sendProp'),
    dateWay: idOf('dateWay'),
    startDate: idOf('businessDateStart'),
    endDate: idOf('businessDateEnd'),
  }
  return { idOf, place }
}

/** Dispatches the ticked goods. `ends`: the rest of the orders is cancelled. */
export async function dispatch(list: Summaries, ends: boolean): Promise<void> {
  const summaries = tickedOr('请选择汇总的品项后，再进行分派！', list)
  const { idOf, place } = placeOf(list.filter)
  if (inEdition('ED_MAPLE') && place.propId === '0' && !idOf('centerHouseId')) {
    refuse('请选择发货仓库', 'fail')
  }
  for (const summary of summaries) summary.isEquals = summary.onum === summary.snum ? 0 : 1
  if (summaries.reduce((sum, { snum }) => sum + round(snum), 0) === 0) {
    refuse('分派汇总数的总合计为0，无法分派！', 'fail')
  }
  await showConfirm({ message: '确定要分派吗?' })
  await list.lookAgain(decisive)
  const order = {
    ...place,
    billIds: '',
    key: `${place.centerId}-${place.propId}`,
    sendDetail: sentSummaries(summaries),
    goodsSendFlag: ends ? 1 : 0,
    storeId: idOf('goodsStoreId'),
    orderPlanId: idOf('orderPlanId'),
    billTypeId: idOf('billtypeId'),
    distributionClassId: idOf('distributionClassId'),
    centerHouseId: idOf('centerHouseId'),
  }
  await giveOrder(callApi<OrderAnswer>('shopOrderSend.goodsSend', { data: order }), list.readAnew)
}

/** Excludes the ticked goods from dispatch for good. */
export async function giveUp(list: Summaries): Promise<void> {
  tickedOr('请选择不分派的品项！', list)
  const noSendMemo = await askToGiveUp('选择不分派后，该品项则不能继续分派，是否继续？')
  await list.lookAgain(decisive)
  const { idOf, place } = placeOf(list.filter)
  const order = {
    ...place,
    sendDetail: sentSummaries(list.ticked()),
    centerHouseId: idOf('centerHouseId'),
    orderPlanId: idOf('orderPlanId'),
    noSendMemo,
  }
  await giveOrder(callApi<OrderAnswer>('shopOrderSend.batchGoodsNoSend', { data: order }), list.readAnew)
}

/** Has the server set the usual suppliers of the ticked goods. They appear on the lines behind the totals. */
export async function setUsualSuppliers(list: Summaries): Promise<void> {
  const summaries = tickedOr('请勾选至少1条品项明细！', list)
  await list.lookAgain([])
  const gIds = summaries.map(({ goodsDTO, unitDTO }) => `${goodsDTO?.id}_${unitDTO?.id}`).join(',')
  const { place } = placeOf(list.filter)
  await callApi('shopOrderSend.refreshRightDefaultSupplier', { data: { ...place, gIds } })
  await $qyToast.success('获取默认供货商成功!')
}
