import { button, confirmPicked, lineOf, pick, pickAmount, scan, type } from './bill'
import type { Action, User } from './user'

// Steps and actions that several families share.

/** Chooses an entry from the lookup behind a row or a button. */
export async function choose({ page }: User, label: string, entry: string): Promise<void> {
  await page.getByText(label, { exact: true }).last().click()
  await pick(page, entry)
  await page.locator('.paged-rows').getByText(entry, { exact: true }).waitFor({ state: 'hidden' })
}

/** Types a digit as the amount of goods in a picker, and confirms. */
export async function pickGoods({ page }: User, goods: string, digit: string): Promise<void> {
  await pickAmount(page, goods, digit)
  await confirmPicked(page)
}

/** Waits until the pages over the screen are closed. */
export const popupsClosed = ({ page }: User) =>
  page.locator('.popup-page').first().waitFor({ state: 'hidden' })

/** Returns an edit that types into a field of a line; `place` is the field's index. */
export const typeIn =
  (goods: string, amount: string, place = 0) =>
  async ({ page }: User) => {
    await type(lineOf(page, goods).locator('input').nth(place), amount)
    // For a moment after the edit, the app still ignores taps.
    await page.waitForTimeout(350)
  }

/**
 * Counts one kilogram of potatoes with the scanner. `held` is their amount in the bill before, in the field
 * with the index `place`. After a failed save, the count stays in the bill.
 */
export const countPotatoes =
  (held: string, place = 0) =>
  async (user: User): Promise<boolean> => {
    const { page } = user
    async function amountIn(cell: string, at: number) {
      const field = page.locator(cell, { hasText: '土豆' }).locator('input').nth(at)
      return (await field.isVisible()) ? field.inputValue() : undefined
    }
    if (!(await page.getByText('红外扫码品项').isVisible())) {
      if ((await amountIn('.line-cell', place)) !== held) return user.press('保存')
      if (!(await user.press('红外扫码'))) return false
      await user.settle()
    }
    if ((await amountIn('.counted', 0)) !== '1') {
      await scan(page, '6901101000000')
      await user.settle()
      if ((await amountIn('.counted', 0)) !== '1') return true
    }
    return user.press('保存', page.locator('.popup-page'))
  }

/** An edit that removes all lines. */
export async function removeAll(user: User): Promise<void> {
  await user.press('搜索品项')
  await user.page.getByPlaceholder('请输入搜索关键词').first().waitFor()
  await user.press('全选')
  await user.press('删除')
  await user.settle()
  await user.press('保存')
  await popupsClosed(user)
}

/** Refuses a bill that waits for approval, and gives a reason. */
export async function refuseApproval(user: User): Promise<boolean> {
  const box = user.page.getByPlaceholder('请输入拒绝理由')
  if (!(await box.isVisible())) {
    if (!(await user.press('审批拒绝'))) return false
    await user.settle()
    if (!(await box.isVisible())) return true
    await box.fill('数量有误')
  }
  return user.press('确定')
}

/** Saves the goods of a bill as a plan. */
export async function savePlan(user: User): Promise<boolean> {
  const name = user.page.getByPlaceholder('请输入常订方案名称')
  if (!(await name.isVisible())) {
    if (!(await user.press('存为常订品项方案'))) return false
    await user.settle()
    if (!(await name.isVisible())) return true
  }
  return user.press('确定')
}

/** Switches approvals on for the family, and puts the bill at the given step. */
export const inApproval = (rights: string) => (progress: string) => ({
  settings: { rights: { [`${rights}.sysEnableApproval`]: true } },
  change: { businessTypeDTO: { id: 'b3', name: '大宗采购' }, progress, viewState: progress },
})

/** Goes back, and saves when asked. */
export const goBack = async (user: User) => !(await user.hasLeft()) && user.press('返回')

/**
 * An action in the list on the first card with each of these texts. A repeated attempt ticks the same cards,
 * except those that are done.
 */
export const onTicked = (name: string, texts: readonly string[]) => ({
  isInList: true,
  start: () => {},
  async act(user: User) {
    const { page } = user
    if (!(await button(page, name).isVisible())) await user.press('批量操作')
    await page.waitForTimeout(350)
    const cards = await page.locator('article').all()
    const shown = await Promise.all(cards.map((card) => card.innerText()))
    user.ticked ??= texts.flatMap((text) => shown.find((card) => card.includes(text)) ?? [])
    const open = user.ticked.filter((text) => shown.includes(text))
    for (const card of cards.filter((_, place) => open.includes(shown[place] ?? ''))) {
      if (!(await card.getByRole('checkbox').isChecked())) await card.click()
    }
    return open.length > 0 && user.press(name)
  },
})

/** Ticks the line with this text, if there is one, and presses a button. */
export const onTickedLine = (name: string, text: string) => async (user: User) => {
  const box = user.page.locator('.ticked-cell', { hasText: text }).getByRole('checkbox')
  if (!(await box.isVisible())) return false
  if (!(await box.isChecked())) await box.click()
  return user.press(name)
}

/** Takes a photo of a line's goods in its editor. After a failure, the editor stays open with the photo. */
const photographLine = (goods: string) => async (user: User) => {
  const { page } = user
  const photos = page.locator('.popup-page .photo-tiles')
  if (!(await photos.isVisible())) {
    await lineOf(page, goods).getByRole('button', { name: '编辑' }).click()
    await photos.waitFor()
  }
  if (!(await photos.locator('.picture').count())) {
    await user.press('添加图片')
    await page.getByText('拍摄', { exact: true }).click()
    await photos.locator('.picture').waitFor()
  }
  return user.press('保存')
}

export const linePhoto = (goods: string) => ({ name: '拍照', silent: true, act: photographLine(goods) })

/** Chooses a picture in the browser's file dialog. */
export const choosePicture = ({ page }: User) =>
  page
    .locator('input[type=file]')
    .setInputFiles({ name: 'a.png', mimeType: 'image/png', buffer: Buffer.from('x') })

type Work = (user: User) => Promise<boolean>

/** Works on a page that a button opens. The page may still be open after a failure. */
const onPage = (title: string, open: Work, work: Work) => async (user: User) => {
  const page = user.page.getByText(title).last()
  if (!(await page.isVisible())) {
    if (!(await open(user))) return false
    await user.settle()
    if (!(await page.isVisible())) return true
  }
  return work(user)
}

async function issue(user: User) {
  const { page } = user
  const goods = page.getByRole('checkbox').first()
  if (!(await goods.isChecked())) await goods.click()
  const department = page.locator('.van-cell', { hasText: '领用部门' })
  if ((await department.innerText()).includes('请选择')) await choose(user, '领用部门', '凉菜部')
  return user.press('确认')
}

async function score(user: User) {
  for (const field of await user.page.locator('.record input').all()) await field.fill('80')
  return (await user.press('保存')) || user.press('重新加载')
}

async function openAttachments({ page }: User) {
  const row = page.getByText('上传附件')
  if (!(await row.isVisible())) await page.getByText('更多', { exact: true }).first().click()
  await row.click()
  return true
}

async function attach(user: User) {
  if (!(await user.page.locator('.photo-tiles .picture').count())) await choosePicture(user)
  return user.press('保存')
}

/** Actions of a list that open pages of their own. */
export const quickIssue = {
  name: '快速领用',
  counts: ['quickAccess'],
  change: { billState: 1 },
  act: onPage('快速生成部门领用', (user) => user.press('快速领用'), issue),
}

/** Requires the parameter `sysSupplierEvaluate` to be 2. */
export const scoring = {
  name: '供货商评价',
  change: { billState: 1 },
  lastOf: {
    m: 'saveEvaluate',
    read: (body: unknown) => (body as { records: { score: unknown }[] }).records.map((one) => one.score),
  },
  act: onPage('单据号', (user) => user.press('供货商评价'), score),
}

export const attachments = { name: '上传附件', act: onPage('附件上传', openAttachments, attach) }

/** The usual buttons of cloud bills; `edits` are made before the actions that save. */
export const cloudActions = (edits: Action['edits']): Action[] => [
  { name: '保存', edits },
  { name: '提交', edits },
  { name: '审核', edits, choose: ['数量不变'] },
  { name: '返回并保存', act: goBack, edits, silent: true },
  { name: '删除' },
  { name: '无明细删除', press: '保存', edits: [removeAll] },
  { name: '退回', change: { billStateFlag: '1' } },
  { name: '反审', change: { billStateFlag: '3' } },
  { name: '复审', change: { billStateFlag: '3' } },
  { name: '取消复审', change: { billStateFlag: '3', billReState: '1' } },
]
