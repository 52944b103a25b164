/*
 * Gives throwFaults the ways to assign requisitioned goods, which share one start and one edit.
 */
import { throwFaults } from '../support/faults'
import { onTickedLine, typeIn } from '../support/steps'
import type { User } from '../support/user'

/** Opens the lines of all requisitions. */
async function start(user: User) {
  // The lines to assign come from what is ticked, so 全选 has to precede 分派. This press only opens
  // them; the 分派 case presses its own button later.
  await user.page.getByRole('checkbox', { name: '全选' }).click()
  await user.press('分派')
  await user.page.locator('.ticked-cell').first().waitFor()
}
const edits = [typeIn('蔬菜库', '40.5')]

throwFaults({ list: 'stockApplySend', account: 'center', resource: 'appliedGoods' }, [
  { name: '保存', start, edits, nothingLeft: '请修改品项！' },
  { name: '分派', start, edits, act: onTickedLine('分派', '蔬菜库') },
  { name: '不分派', start, edits, act: onTickedLine('不分派', '蔬菜库') },
  {
    name: '获取默认供货商',
    start,
    edits,
    choose: ['获取默认供货商'],
    act: onTickedLine('更多', '冻品库'),
  },
])
