import { throwFaults } from '../support/faults'
import { choose, inApproval, linePhoto, onTicked, pickGoods, refuseApproval, typeIn } from '../support/steps'
import type { User } from '../support/user'

async function add(user: User) {
  await user.press('添加品项')
  await choose(user, '添加仓库', '厨房库')
  await pickGoods(user, '上海青', '4')
}

async function addBom(user: User) {
  await user.press('按BOM报损')
  await choose(user, '添加仓库', '厨房库')
  await pickGoods(user, '大白菜', '2')
  await user.settle()
}
const edits = [typeIn('西红柿', '7'), add, addBom]

const approval = inApproval('breakBill')

throwFaults({ list: 'breakBill', account: 'store', resource: 'breakBills' }, [
  { name: '保存', edits },
  { name: '审核', edits },
  { name: '删除' },
  { name: '反审', change: { billState: 1 } },
  { name: '提交审批', ...approval('0'), edits },
  { name: '取消提交', ...approval('1') },
  { name: '审批通过', ...approval('1') },
  { name: '审批拒绝', ...approval('1'), act: refuseApproval },
  linePhoto('西红柿'),
  { name: '批量审核', ...onTicked('批量审核', ['￥50.2', '￥7.2']) },
  {
    name: '生成单据',
    async start(user) {
      await user.press('添加单据')
      await user.page.getByText(/^明细：\d/).waitFor()
      await add(user)
      await addBom(user)
    },
  },
])
