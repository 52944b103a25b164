import { throwFaults } from '../support/faults'
import { onTicked, popupsClosed, refuseApproval, typeIn } from '../support/steps'
import type { User } from '../support/user'

async function add(user: User) {
  await user.press('添加品项')
  await user.page.locator('.picker-row', { hasText: '洋葱' }).click()
  await user.press('确定')
  await popupsClosed(user)
}
const edits = [typeIn('胡萝卜', '7'), add]

const inApproval = (progress: string) => ({
  settings: { rights: { 'stockQuotation.SysEnableStockQuotationApproval': true } },
  change: { businessTypeDTO: { id: 'b3', name: '大宗采购' }, progress, viewState: progress },
})

async function tick(user: User, label: string, entry: string) {
  const { page } = user
  await page.getByText(label, { exact: true }).last().click()
  await page.locator('.paged-rows').getByText(entry, { exact: true }).click()
  await user.press('确定')
  await popupsClosed(user)
}

async function chooseToday(user: User, label: string) {
  await user.page.getByText(label, { exact: true }).last().click()
  await user.page.getByRole('button', { name: '确认', exact: true }).click()
  await user.page.waitForTimeout(350)
}

throwFaults({ list: 'stockQuotation', account: 'store', resource: 'stockquotationbills' }, [
  { name: '保存', edits },
  { name: '审核', edits },
  { name: '删除' },
  { name: '反审', change: { planState: 1 } },
  { name: '复审', change: { planState: 1 } },
  { name: '取消复审', change: { planState: 1, reChecked: true } },
  { name: '发送至EDI', edits },
  {
    name: '再次发送至EDI',
    settings: { rights: { 'stockQuotation.SysCanModifyReturnPrice': true } },
    change: { ediInteractionFlag: '3' },
    edits,
  },
  { name: '提交审批', ...inApproval('0'), edits },
  { name: '取消提交', ...inApproval('1') },
  { name: '审批通过', ...inApproval('1') },
  { name: '审批拒绝', ...inApproval('1'), act: refuseApproval },
  { name: '批量审核', ...onTicked('批量审核', ['秋季蔬菜报价']) },
  {
    name: '生成单据',
    async start(user) {
      await user.press('添加单据')
      await user.page.getByText('单据明细').waitFor()
      await user.page.getByPlaceholder('请输入名称').fill('冬季报价')
      await tick(user, '买方', '梧桐路店')
      await tick(user, '卖方', '青禾蔬菜合作社')
      await chooseToday(user, '开始日期')
      await chooseToday(user, '结束日期')
      await add(user)
    },
  },
])
