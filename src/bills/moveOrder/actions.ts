import { ask, reload, say, send, type ActionRow } from '@/bill-common/actions'
import { inEdition } from '@/bill-common/editions'
import { j4Actions, onlyIf } from '@/bill-common/j4/j4Actions'
import { store } from '@/core/state/store'
import { moveOrder } from './family'
import type { Bill, Header } from './record'
import type { TransferShop } from '@/bill-common/j4/transfers/sides'

const { operation } = moveOrder.requests

const isOwn = (shop?: TransferShop) => shop?.id === store.loginer.loginerShopId

/** True for audited applications on which the sending side, or an organisation above both, has to decide. */
const isToDecide = ({ billState, moveState, inShopDTO }: Header) =>
  billState === 1 && moveState === 0 && !isOwn(inShopDTO)

export function actions(): ActionRow<Bill>[] {
  const usual = j4Actions(moveOrder, { saved: say('保存成功') })
  return [
    { ...usual.remove, right: 'delete' },
    usual.audit,
    // Only a refused application can be un-audited, to be changed and sent again.
    onlyIf(({ moveState, outShopDTO }) => moveState === 2 && !isOwn(outShopDTO), usual.unaudit),
    usual.save,
    {
      text: '同意',
      type: 'primary',
      shown: (header) => isToDecide(header) && !inEdition('ED_DAPHNE'),
      steps: [
        ask('确定要同意调拨吗?确认后将自动生成调出单!'),
        send(operation('agree', false)),
        reload,
        say('同意调拨操作成功'),
      ],
    },
    {
      text: '拒绝',
      type: 'danger',
      shown: isToDecide,
      steps: [
        ask('确定要拒绝调拨申请单吗?'),
        send(operation('disagree', false)),
        reload,
        say('拒绝调拨操作成功'),
      ],
    },
  ]
}
