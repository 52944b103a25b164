/*
 * Gives throwFaults the actions of a stockInBill, from saving, weighing and approval to
 * attachments and a change of supplier. The rights are passed for the whole list, while single
 * cases add system parameters of their own. Goods picked by add or for a new bill go through
 * keepGoods, since picking alone doesn't save them.
 */
import { throwFaults } from '../support/faults'
import {
  attachments,
  choose,
  inApproval,
  onTicked,
  pickGoods,
  popupsClosed,
  quickIssue,
  refuseApproval,
  scoring,
  typeIn,
} from '../support/steps'
import type { User } from '../support/user'

/**
 * Presses the popup's own 保存, not the bill's, and waits for the popups to close before the next
 * step.
 */
async function keepGoods(user: User) {
  await user.press('保存', user.page.locator('.popup-page'))
  await popupsClosed(user)
}

async function add(user: User) {
  await user.press('添加品项')
  await user.press('编辑品项')
  await pickGoods(user, '大白菜', '4')
  await keepGoods(user)
}
const edits = [typeIn('土豆', '7', 1), add]

const rights = { 'shopStockInBill.billMemoRequired': false, 'shopStockInBill.sysStockProductionDate': false }
/**
 * The approval goes by shopStockInBill, the same prefix as the rights above, not by the list's
 * name.
 */
const approval = inApproval('shopStockInBill')

/** Changes the supplier and keeps the lines, which get the new supplier's prices. */
async function changeSupplier(user: User) {
  const { page } = user
  // Once the user has seen the question about clearing the lines, the supplier isn't picked again;
  // 刷新价格 is pressed instead.
  if (user.seen.some((text) => text.includes('清空'))) return user.press('刷新价格')
  const label = page.getByText('供货商', { exact: true }).last()
  // The supplier's label can be out of sight, and 单据信息 brings it up.
  if (!(await label.isVisible())) await page.getByText('单据信息').click()
  // Looks only in the paged rows, so the same name shown elsewhere on the page isn't taken for a
  // choice.
  const supplier = page.locator('.paged-rows').getByText('海利水产行', { exact: true })
  // The list may still be open from an earlier attempt, and then the label isn't clicked again.
  if (!(await supplier.isVisible())) await label.click()
  await user.settle()
  // If the list came up without this supplier, nothing is chosen and the attempt still counts as
  // made.
  if (await supplier.isVisible()) await supplier.click()
  return true
}

throwFaults({ list: 'stockInBill', account: 'store', resource: 'stockinbills', settings: { rights } }, [
  { name: '保存', edits },
  { name: '审核', edits },
  { name: '刷新价格', edits },
  { name: '下发称重', edits },
  { name: '取消称重', change: { weightState: 1 } },
  { name: '结束称重', change: { weightState: 2 }, settings: { systemParams: { sysDZCManyLower: 1 } } },
  { name: '删除' },
  { name: '反审', change: { billState: 1 } },
  { name: '复审', change: { billState: 1 } },
  { name: '取消复审', change: { billState: 1, billReState: 1 } },
  { name: '同意EDI价格', change: { ediSendState: 3, ediPriceFlag: '0' } },
  { name: '拒绝EDI价格', change: { ediSendState: 3, ediPriceFlag: '1' } },
  { name: '提交审批', ...approval('0'), edits },
  { name: '取消提交', ...approval('1') },
  { name: '审批通过', ...approval('1') },
  { name: '审批拒绝', ...approval('1'), act: refuseApproval },
  { name: '批量审核', ...onTicked('批量审核', ['青禾蔬菜合作社', '永顺鲜肉批发']) },
  quickIssue,
  { ...scoring, settings: { systemParams: { sysSupplierEvaluate: 2 } } },
  attachments,
  { name: '换供货商', edits, decline: ['修改供货商是否清空明细？'], act: changeSupplier },
  {
    name: '生成单据',
    // The supplier comes first, then the warehouse and the goods, which keepGoods saves into the
    // bill.
    async start(user) {
      await user.press('添加单据')
      await choose(user, '供货商', '青禾蔬菜合作社')
      await user.press('添加品项')
      await choose(user, '添加仓库', '厨房库')
      await pickGoods(user, '上海青', '5')
      await keepGoods(user)
    },
  },
])
