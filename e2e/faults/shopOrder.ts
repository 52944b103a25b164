/*
 * Gives throwFaults the actions of a store's order, from saving and approval to an order computed
 * from a forecast. The forecast act serves two cases, one from the default start and one from a
 * new order. Acts here can meet pages left by an earlier attempt, so they look at what is open
 * before they press.
 */
import { throwFaults } from '../support/faults'
import { choose, inApproval, onTicked, pickGoods, refuseApproval, savePlan, typeIn } from '../support/steps'
import type { User } from '../support/user'

async function add(user: User) {
  await user.press('添加品项')
  await choose(user, '添加仓库', '厨房库')
  await pickGoods(user, '大白菜', '4')
  // The picked goods still have to be saved in the popup; the search is limited to it because the
  // order has a 保存 of its own.
  await user.press('保存', user.page.locator('.popup-page'))
}
const edits = [typeIn('土豆', '7')]

/** Opens a new order. */
async function startNew(user: User) {
  await user.press('添加单据')
  await user.page.getByText(/^明细：\d/).waitFor()
}

/** Lets the server compute an order from a forecast. The pages may still be open after a failure. */
async function orderByForecast(user: User) {
  const { page } = user
  const isOpen = (title: string) => page.getByRole('heading', { name: title, exact: true }).isVisible()
  const isMissing = (label: string) =>
    page.locator('.van-cell', { hasText: label }).getByText('请选择').isVisible()
  // Checks the later page first: if 预估编辑 is already open, only 生成明细 remains to be pressed.
  if (!(await isOpen('预估编辑'))) {
    if (!(await isOpen('智能订货'))) {
      if (!(await user.press('智能订货'))) return false
      await user.settle()
      // The button was pressed but the page didn't open, so the attempt ends here as one that was
      // made.
      if (!(await isOpen('智能订货'))) return true
    }
    // A field is filled only while it reads 请选择, so choices that outlasted a failure are kept.
    if (await isMissing('订货仓库：')) await choose(user, '订货仓库：', '厨房库')
    if (await isMissing('智能订货方案：')) await choose(user, '智能订货方案：', '平日预估')
    await user.press('点击计算')
    await user.settle()
    // If the calculation has led away from this page, there is no 下一步 to press.
    if (!(await isOpen('智能订货'))) return true
    await user.press('下一步')
    await user.settle()
    if (!(await isOpen('预估编辑'))) return true
  }
  return user.press('生成明细')
}

/** Accepts the goods that the centre adds at the audit. */
async function auditWithAttached(user: User) {
  // The question may still be open from an earlier attempt; answering it then takes the place of a
  // second 审核.
  if (await user.press('继续审核')) return true
  if (!(await user.press('审核'))) return false
  await user.settle()
  // The result of this press is ignored: 审核 was pressed already, so the attempt counts even if no
  // question came up.
  await user.press('继续审核', user.page.locator('.popup-page'))
  return true
}

const approval = inApproval('shopOrderBill')
/**
 * The settings follow the spread, so they replace any settings that approval returns.
 */
const atStage = (progress: string) => ({
  ...approval(progress),
  settings: { systemParams: { shopOrderApproval: 1 } },
})

throwFaults({ list: 'shopOrder', account: 'store', resource: 'shoporders' }, [
  { name: '保存', edits: [...edits, add] },
  { name: '审核', edits },
  {
    name: '附属审核',
    settings: { rights: { 'shopOrderBill.sysOrderGoodsAttachPlan': true } },
    edits,
    act: auditWithAttached,
  },
  { name: '反审', change: { billState: 1 } },
  { name: '复审', change: { billState: 1 } },
  { name: '取消复审', change: { billState: 1, reCheckState: 1 } },
  { name: '删除' },
  { name: '复制', edits },
  { name: '显示库存', edits },
  { name: '存为常订品项方案', edits, act: savePlan },
  { name: '提交审批', ...atStage('0'), edits },
  { name: '取消提交', ...atStage('1') },
  { name: '审批通过', ...atStage('1') },
  { name: '审批拒绝', ...atStage('1'), act: refuseApproval },
  { name: '批量审核', ...onTicked('批量审核', ['未审核']) },
  {
    name: '生成单据',
    async start(user) {
      await startNew(user)
      await add(user)
    },
  },
  { name: '智能订货', act: orderByForecast },
  { name: '智能生成单据', start: startNew, act: orderByForecast },
])
