import { throwFaults } from '../support/faults'
import { onTicked, popupsClosed, refuseApproval, typeIn } from '../support/steps'

const edits = [typeIn('胡萝卜', '7')]

const inApproval = (progress: string) => ({
  settings: { systemParams: { sysEnableStockPriceParityApproval: 1 } },
  change: { businessTypeDTO: { id: 'b3', name: '大宗采购' }, progress, viewState: progress },
})

throwFaults({ list: 'stockPriceParity', account: 'store', resource: 'stockPriceParity' }, [
  { name: '保存', edits },
  { name: '审核', edits },
  { name: '删除' },
  { name: '反审', change: { planState: 1 } },
  { name: '复审', change: { planState: 1 } },
  { name: '取消复审', change: { planState: 1, reChecked: true } },
  { name: '刷新报价信息', edits },
  { name: '提交审批', ...inApproval('0'), edits },
  { name: '取消提交', ...inApproval('1') },
  { name: '审批通过', ...inApproval('1') },
  { name: '审批拒绝', ...inApproval('1'), act: refuseApproval },
  {
    name: '发送EDI',
    settings: { systemParams: { sysStockPriceParitySendEDI: 1 } },
    change: { planState: 1 },
  },
  { name: '批量审核', ...onTicked('批量审核', ['夏季蔬菜比价']) },
  {
    name: '生成单据',
    async start(user) {
      const { page } = user
      await user.press('添加单据')
      await page.getByText('单据明细').waitFor()
      await page.getByPlaceholder('请输入名称').fill('冬季比价')
      await user.press('导入单据')
      await page.locator('.import-page article').first().click()
      await user.press('确认')
      await popupsClosed(user)
    },
  },
])
