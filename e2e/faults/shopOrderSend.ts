/*
 * Gives throwFaults the ways to assign ordered goods, either for whole sums ticked in the list or
 * for a single store's line behind a sum.
 */
import { throwFaults } from '../support/faults'
import { onTicked, onTickedLine, typeIn } from '../support/steps'
import type { User } from '../support/user'

/** Opens the orders behind a sum. */
async function start({ page }: User) {
  // The goods' name narrows the search to one article, as 查看详情 alone could match several.
  await page.locator('article', { hasText: '三黄鸡' }).getByText('查看详情').click()
  await page.locator('.ticked-cell').first().waitFor()
}

throwFaults({ list: 'shopOrderSend', account: 'center', resource: 'orderedGoods' }, [
  { name: '分派', ...onTicked('分派', ['东北大米']) },
  { name: '分派并结束', ...onTicked('分派并结束', ['东北大米']) },
  { name: '不分派', ...onTicked('不分派', ['东北大米']) },
  { name: '保存明细', press: '保存', start, edits: [typeIn('梧桐路店', '3')] },
  { name: '明细不分派', start, act: onTickedLine('不分派', '梧桐路店') },
])
