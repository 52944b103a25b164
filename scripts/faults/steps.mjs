// What the actions of several families have in common.

const pick = async ({ page }, entry) => {
  const row = page.locator('.paged-rows').getByText(entry, { exact: true })
  await row.click()
  await row.waitFor({ state: 'hidden' })
}

/** Takes an entry from the lookup behind a row or a button. */
export async function choose(user, label, entry) {
  await user.page.getByText(label, { exact: true }).last().click()
  await pick(user, entry)
}

/** Types a digit as the amount of goods in a picker, and confirms. */
export async function pickGoods(user, goods, digit) {
  await user.page.locator('.picker-row', { hasText: goods }).click()
  await user.press(digit)
  await user.press('确定')
  await user.page.locator('.picker-row').first().waitFor({ state: 'hidden' })
}

/** Waits until the pages over the screen are gone. */
export const popupsClosed = ({ page }) => page.locator('.popup-page').first().waitFor({ state: 'hidden' })

/** An edit: types into one of a line's fields, the first one without `place`. */
export const type =
  (goods, amount, place = 0) =>
  async ({ page }) => {
    const field = page.locator('.line-cell', { hasText: goods }).locator('input').nth(place)
    await field.fill(amount)
    await field.blur()
    // Taps count again as soon as the typing is over for good.
    await page.waitForTimeout(350)
  }

/**
 * Counts one kilogram of potatoes with the scanner, in a bill that has another amount of them in one of the
 * line's fields. What was counted stays in the bill when it could not be saved.
 */
export const countPotatoes =
  (held, place = 0) =>
  async (user) => {
    const { page } = user
    async function amountIn(cell, at) {
      const field = page.locator(cell, { hasText: '土豆' }).locator('input').nth(at)
      return (await field.isVisible()) ? field.inputValue() : undefined
    }
    if (!(await page.getByText('红外扫码品项').isVisible())) {
      if ((await amountIn('.line-cell', place)) !== held) return user.press('保存')
      if (!(await user.press('红外扫码'))) return false
      await user.settle()
    }
    if ((await amountIn('.counted', 0)) !== '1') {
      await page.evaluate(() => window.playedDevices.scanCode('6901101000000'))
      await user.settle()
      if ((await amountIn('.counted', 0)) !== '1') return true
    }
    return user.press('保存', page.locator('.popup-page'))
  }

/** An edit: removes all lines. */
export async function removeAll(user) {
  await user.press('搜索品项')
  await user.page.getByPlaceholder('请输入搜索关键词').first().waitFor()
  await user.press('全选')
  await user.press('删除')
  await user.settle()
  await user.press('保存')
  await popupsClosed(user)
}

/** Refuses a bill that waits for approval, and says why. */
export async function refuseApproval(user) {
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
export async function savePlan(user) {
  const name = user.page.getByPlaceholder('请输入常订方案名称')
  if (!(await name.isVisible())) {
    if (!(await user.press('存为常订品项方案'))) return false
    await user.settle()
    if (!(await name.isVisible())) return true
  }
  return user.press('确定')
}

/** Sends the family's bills through an approval, and gives the bill one of its stages. */
export const inApproval = (rights) => (progress) => ({
  settings: { rights: { [`${rights}.sysEnableApproval`]: true } },
  change: { businessTypeDTO: { id: 'b3', name: '大宗采购' }, progress, viewState: progress },
})

/** Goes back, and saves when asked. */
export const goBack = async (user) => !(await user.hasLeft()) && user.press('返回')

/**
 * An action of the list on the first card with each of these texts. Who tries again ticks the same cards, and
 * none that says by now that it is done.
 */
export const onTicked = (button, texts) => ({
  isInList: true,
  start: () => {},
  async act(user) {
    const { page } = user
    if (!(await page.getByRole('button', { name: button, exact: true }).isVisible())) {
      await user.press('批量操作')
    }
    await page.waitForTimeout(350)
    const cards = await page.locator('article').all()
    const shown = await Promise.all(cards.map((card) => card.innerText()))
    user.ticked ??= texts.map((text) => shown.find((card) => card.includes(text))).filter(Boolean)
    const open = user.ticked.filter((text) => shown.includes(text))
    for (const text of open) {
      const card = cards[shown.indexOf(text)]
      if (!(await card.getByRole('checkbox').isChecked())) await card.click()
    }
    return open.length > 0 && user.press(button)
  },
})

/** Ticks the line with this text, as long as there is one, and presses a button. */
export const onTickedLine = (button, text) => async (user) => {
  const box = user.page.locator('.ticked-cell', { hasText: text }).getByRole('checkbox')
  if (!(await box.isVisible())) return false
  if (!(await box.isChecked())) await box.click()
  return user.press(button)
}

/** Photographs the goods of a line in its editor, which a failure leaves open with the photo. */
const photographLine = (goods) => async (user) => {
  const { page } = user
  const photos = page.locator('.popup-page .photo-tiles')
  if (!(await photos.isVisible())) {
    await page.locator('.line-cell', { hasText: goods }).getByRole('button', { name: '编辑' }).click()
    await photos.waitFor()
  }
  if (!(await photos.locator('.picture').count())) {
    await user.press('添加图片')
    await page.getByText('拍摄', { exact: true }).click()
    await photos.locator('.picture').waitFor()
  }
  return user.press('保存')
}

export const linePhoto = (goods) => ({ name: '拍照', silent: true, act: photographLine(goods) })

/** A picture file for the browser's file chooser. */
export const choosePicture = ({ page }) =>
  page
    .locator('input[type=file]')
    .setInputFiles({ name: 'a.png', mimeType: 'image/png', buffer: Buffer.from('x') })

/** Does something on a page that a button opens; a failure may leave the page open. */
const onPage = (title, open, work) => async (user) => {
  const page = user.page.getByText(title).last()
  if (!(await page.isVisible())) {
    if (!(await open(user))) return false
    await user.settle()
    if (!(await page.isVisible())) return true
  }
  return work(user)
}

async function issue(user) {
  const { page } = user
  const goods = page.getByRole('checkbox').first()
  if (!(await goods.isChecked())) await goods.click()
  const department = page.locator('.van-cell', { hasText: '领用部门' })
  if ((await department.innerText()).includes('请选择')) await choose(user, '领用部门', '凉菜部')
  return user.press('确认')
}

async function score(user) {
  for (const field of await user.page.locator('.record input').all()) await field.fill('80')
  return (await user.press('保存')) || user.press('重新加载')
}

async function openAttachments({ page }) {
  const row = page.getByText('上传附件')
  if (!(await row.isVisible())) await page.getByText('更多', { exact: true }).first().click()
  return row.click().then(() => true)
}

async function attach(user) {
  if (!(await user.page.locator('.photo-tiles .picture').count())) await choosePicture(user)
  return user.press('保存')
}

/** Actions on pages of their own, for a family's list. */
export const quickIssue = {
  name: '快速领用',
  counts: ['quickAccess'],
  change: { billState: 1 },
  act: onPage('快速生成部门领用', (user) => user.press('快速领用'), issue),
}

/** The server must want deliveries scored: `sysSupplierEvaluate` 2. */
export const scoring = {
  name: '供货商评价',
  change: { billState: 1 },
  lastOf: { m: 'saveEvaluate', read: (body) => body?.records.map(({ score }) => score) },
  act: onPage('单据号', (user) => user.press('供货商评价'), score),
}

export const attachments = { name: '上传附件', act: onPage('附件上传', openAttachments, attach) }

/** The usual buttons of the cloud server's bills; `edits` are made before those that save. */
export const cloudActions = (edits) => [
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
