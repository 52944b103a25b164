import { throwFaults } from '../support/faults'
import { onTicked, quickIssue, typeIn } from '../support/steps'
import type { User } from '../support/user'

const edits = [typeIn('西红柿', '3', 1)]

/** Counts a piece with the handheld's scanner, unless an earlier attempt did, and saves it. */
async function count(user: User) {
  const { page } = user
  if (!(await page.getByText('红外扫码品项').isVisible())) {
    // After a failure, earlier counts are still in the bill, unless the user has gone back.
    const isDropped = user.seen.at(-1)?.includes('是否关闭页面')
    if ((user.seen.length && !isDropped) || !(await user.press('红外扫码'))) return user.press('保存单据')
    await page.getByText('红外扫码品项').waitFor()
  }
  const counted = page.locator('.counted', { hasText: '西红柿' }).locator('input').first()
  for (let tries = 0; tries < 2 && (await counted.inputValue()) === '0'; tries++) {
    await page.evaluate(() => window.playedDevices.scanCode('6901104000000'))
    await page.waitForTimeout(350)
    await user.settle()
    // The user has gone back meanwhile, and begins again.
    if (!(await counted.isVisible())) return true
  }
  return user.press('保存')
}

throwFaults({ list: 'directOrder', account: 'store', resource: 'shopstraightinbills' }, [
  { name: '保存单据', edits },
  { name: '审核单据', edits },
  { name: '下发称重', edits },
  { name: '取消称重', change: { weightState: 1 } },
  { name: '结束称重', change: { weightState: 2 }, settings: { systemParams: { sysDZCManyLower: 1 } } },
  { name: '反审单据', change: { billState: 1 } },
  { name: '红外扫码', act: count },
  { name: '批量审核', ...onTicked('批量审核', ['青禾蔬菜合作社', '海利水产行']) },
  quickIssue,
])
