import { cloudActions, onTicked } from '../steps.mjs'

export const family = { account: 'center', isCloud: true, resource: 'unifyReturn' }

/** An added line without an amount keeps the bill from being saved. */
async function removeEmpty({ page }) {
  const line = page.locator('.van-swipe-cell', { hasText: '生抽酱油' })
  await line.scrollIntoViewIfNeeded()
  const { x, y } = await line.boundingBox()
  await page.mouse.move(x + 300, y + 20)
  await page.mouse.down()
  await page.mouse.move(x + 100, y + 20, { steps: 5 })
  await page.mouse.up()
  await line.locator('.delete').click()
  await line.waitFor({ state: 'hidden' })
}
const write = ({ page }) => page.getByPlaceholder('请输入整单备注').fill('破损')
const edits = [write, removeEmpty]

export const actions = [
  // Lines that came with the bill can't be deleted, so it is never without any.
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
]
