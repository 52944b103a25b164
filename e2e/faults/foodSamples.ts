/*
 * Gives throwFaults the actions of a food sample, with a new weight as the edit.
 */
import { throwFaults } from '../support/faults'
import { choose } from '../support/steps'
import type { User } from '../support/user'

async function weigh({ page }: User) {
  const field = page.locator('.van-cell', { hasText: '留样重量' }).locator('input')
  // Filling leaves the field focused, so the blur is needed to end the entry before the action's
  // button is pressed.
  await field.fill('130')
  await field.blur()
}

throwFaults({ list: 'foodSamples', account: 'store', resource: 'foodsampls', sign: '留样编号' }, [
  { name: '保存', edits: [weigh] },
  { name: '处理', edits: [weigh] },
  { name: '打印', edits: [weigh] },
  { name: '取消处理', change: { billState: 1 } },
  { name: '删除' },
  {
    name: '生成单据',
    press: '保存',
    // A new sample gets its meal, dish and cook here; 保存 is then the action tried.
    async start(user) {
      await user.press('添加留样')
      await choose(user, '餐别', '午餐')
      await choose(user, '菜品名称', '红烧肉')
      await choose(user, '厨师', '吴敏')
    },
  },
])
