import { audit, reload, runSteps, saveChanges, type Step } from '@/bill-common/actions'
import { alertAnswer, refuseEmpty } from '@/bill-common/j4/j4Actions'
import { liveLines } from '@/bill-common/lines'
import { openPopup } from '@/ui/popups/popups'
import { store } from '@/core/state/store'
import { showConfirm } from '@/ui/messages'
import AttachedPage from './AttachedPage.vue'
import { shopOrder } from './family'
import { hasAmount } from './figures'
import { houseOf, importsAttached, isOn, type Bill } from './record'
import { findAttachedOf, findAttachedOfAll, findRepeated, findUnpriced } from './requests'

// Before an audit, the user is told which goods are attached and which have no price.

/** Saves edits, if the order can be edited at all. */
export const saveIfOpen: Step<Bill> = (bill, run) =>
  saveChanges(shopOrder.requests.save, () => bill.isEditable(), true)(bill, run)

const repeats = (names: string) => `${names}已有附属物订货，确认是否手动新增订货?`

/** Returns the names of goods that were both attached and ordered by hand for the same warehouse. */
function repeatedNames(bill: Bill): string {
  const lines = liveLines(bill.lines)
  return lines
    .filter(({ attachGoods }) => attachGoods)
    .flatMap((attached) =>
      lines.filter(
        (line) =>
          !line.attachGoods &&
          line.goodsDTO?.id === attached.goodsDTO?.id &&
          houseOf(line)?.id === houseOf(attached)?.id,
      ),
    )
    .map(({ goodsDTO }) => goodsDTO?.name)
    .join('、')
}

const agree: Step<Bill> = async (bill, run) => {
  if (importsAttached() && bill.header.attachFlag === '0') {
    await runSteps(bill, [saveIfOpen, reload], run)
    const details = await findAttachedOf(bill)
    const { sysbillCode } = bill.header
    if (details.length) {
      await openPopup(AttachedPage, { title: sysbillCode, orders: [{ sysbillCode, details }] })
    } else {
      await showConfirm({ message: '无可导入的附属明细，确定要审核该单据吗？' })
    }
    return
  }
  const names = isOn('sysOrderGoodsAttachShow') && repeatedNames(bill)
  if (names) await showConfirm({ message: repeats(names) })
  await showConfirm({ message: '确定要审核该单据吗?' })
}

const remindsOfPrices = () => Boolean(store.systemParams.sysShopOrderPriceIsZeroRemind)

const askAboutPrices: Step<Bill> = ({ lines }) => {
  const isFree = liveLines(lines).some((line) => !hasAmount(line) || line.consultPrice === 0)
  if (remindsOfPrices() && isFree) return showConfirm({ message: '存在参考价格为0的品项，是否继续审核?' })
}

export const auditSteps: Step<Bill>[] = [
  refuseEmpty,
  agree,
  refuseEmpty,
  askAboutPrices,
  audit(shopOrder.requests.audit),
  reload,
  alertAnswer,
]

/** The same questions before a batch audit. */
export const batchChecks = {
  async question(ids: string[]): Promise<string | undefined> {
    if (importsAttached()) {
      const orders = await findAttachedOfAll(ids)
      if (!orders.length) return '无可导入的附属明细，确定要审核单据吗？'
      await openPopup(AttachedPage, { title: '附属列表', orders })
      return undefined
    }
    const names = isOn('sysOrderGoodsAttachShow') && (await findRepeated(ids))
    if (names) await showConfirm({ message: repeats(names) })
    return '确定要审核所选单据?'
  },
  async agreed(ids: string[]): Promise<void> {
    const question = remindsOfPrices() && (await findUnpriced(ids))
    if (question) await showConfirm({ message: question })
  },
}
