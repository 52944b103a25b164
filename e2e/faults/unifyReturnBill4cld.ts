import { swipeAway } from '../support/bill'
import { throwFaults } from '../support/faults'
import { cloudActions, onTicked } from '../support/steps'
import type { User } from '../support/user'

/** Removes a line without an amount, which prevents the bill from being saved. */
const removeEmpty = ({ page }: User) => swipeAway(page, '生抽酱油')
const write = ({ page }: User) => page.getByPlaceholder('请输入整单备注').fill('破损')
const edits = [write, removeEmpty]

throwFaults({ list: 'unifyReturnBill4cld', account: 'center', server: 'cld', resource: 'unifyReturn' }, [
  // Original lines can't be deleted, so the bill is never empty.
  ...cloudActions(edits).filter(({ name }) => !['无明细删除', '取消复审'].includes(name)),
  { name: '取消复审', change: { billStateFlag: '3', billReState: 1 } },
  {
    name: '审核并重置',
    press: '审核',
    choose: ['审核并重置业务日期'],
    settings: { systemParams: { unifyReturn_resetBusDate: 1 } },
    edits,
  },
  { name: '批量审核', ...onTicked('批量审核', ['待提交']) },
])
