/*
 * Describes how ordered goods are assigned or turned down, either by ticking sums in the list or
 * by line in the orders behind one.
 */
import { onTicked, onTickedLine, type } from '../steps.mjs'

export const family = { account: 'center', resource: 'orderedGoods' }

/** Opens the orders behind a sum. */
async function start({ page }) {
  await page.locator('article', { hasText: '三黄鸡' }).getByText('查看详情').click()
  // The edit and the tick that follow need these lines.
  await page.locator('.ticked-cell').first().waitFor()
}

export const actions = [
  { name: '分派', ...onTicked('分派', ['东北大米']) },
  { name: '分派并结束', ...onTicked('分派并结束', ['东北大米']) },
  { name: '不分派', ...onTicked('不分派', ['东北大米']) },
  { name: '保存明细', press: '保存', start, edits: [type('梧桐路店', '3')] },
  { name: '明细不分派', start, act: onTickedLine('不分派', '梧桐路店') },
]
