import { ask, refreshBehind, reload, say, send, type ActionRow, type Step } from '@/bill-common/actions'
import { j4Actions, refuseEmpty } from '@/bill-common/j4/j4Actions'
import { openPopup } from '@/ui/popups/popups'
import { findEstimate } from './estimate/estimate'
import EstimatePage from './estimate/EstimatePage.vue'
import { foodReckonBill } from './family'
import type { Bill, Header } from './record'

const usual = j4Actions(foodReckonBill)

const isAudited = ({ billState }: Header) => billState === 1
const isOwn = ({ autoType }: Header) => autoType === 1
const canOrder = (header: Header) => isAudited(header) && !header.hasOrder

const estimateGoods: Step<Bill> = async ({ id, header }) =>
  openPopup(EstimatePage, { lines: await findEstimate(id), billId: id, shopId: header.shopDTO?.id })

export const actions: ActionRow<Bill>[] = [
  usual.remove,
  usual.audit,
  {
    text: '原料用量预估',
    type: 'primary',
    right: 'createOrder',
    shown: (header) => canOrder(header) && isOwn(header),
    steps: [estimateGoods, refreshBehind],
  },
  {
    text: '生成门店订货单',
    type: 'info',
    right: 'createOrder',
    shown: (header) => canOrder(header) && header.autoType !== 0,
    steps: [
      ask('确定要生成门店订货单吗?'),
      refuseEmpty,
      send(foodReckonBill.requests.makeOrder),
      reload,
      say('生成门店订货单成功'),
    ],
  },
  { ...usual.unaudit, shown: (header) => isAudited(header) && isOwn(header) },
  usual.save,
]
