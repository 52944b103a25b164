import { expect, test, type Locator, type Page } from '@playwright/test'
import { compose } from './support/typing'

test.beforeEach(async ({ page }) => {
  await page.goto('/src/gallery/?section=NumberInputs')
})

/** Returns the component of a gallery case, and the value that it has emitted. */
function caseOf(page: Page, title: string): { input: Locator; value: Locator } {
  const section = page.locator('.gallery-case', {
    has: page.getByRole('heading', { name: title, exact: true }),
  })
  return { input: section.locator('input').first(), value: section.locator('output') }
}

async function paste(input: Locator, text: string): Promise<void> {
  await input.selectText()
  await input.page().keyboard.insertText(text)
}

interface Step {
  type?: string
  paste?: string
  shown: string
  value: string
}

const plainBox: Step[] = [
  { paste: '', shown: '', value: '' },
  { type: '.5', shown: '0.5', value: '0.5' },
  { type: '.', shown: '0.5', value: '0.5' },
  { type: '4321', shown: '0.5432', value: '0.5432' },
  { paste: '1.2.3', shown: '0.5432', value: '0.5432' },
  { paste: ' 1,234.5 元', shown: '1234.5', value: '1234.5' },
  { paste: '123456789', shown: '1234.5', value: '1234.5' },
  { paste: '007', shown: '007', value: '7' },
]

const cases: Record<string, { steps: Step[]; left: string }> = {
  'lo-number-input': { steps: plainBox, left: '7' },
  'lo-stepper, without buttons': { steps: plainBox, left: '7' },
  'pro-number-field': {
    steps: [
      { paste: '', shown: '0', value: '0' },
      { type: '7', shown: '7', value: '7' },
      { type: '.', shown: '7.', value: '7.' },
      { type: '.258', shown: '7.25', value: '7.25' },
      { paste: '1.2.3', shown: '1.2', value: '1.2' },
      { paste: '007', shown: '7', value: '7' },
      { paste: '-5', shown: '-5', value: '-5' },
    ],
    left: '0',
  },
}

for (const [title, { steps, left }] of Object.entries(cases)) {
  test(`${title} accepts and refuses typed and pasted text`, async ({ page }) => {
    const { input, value } = caseOf(page, title)
    await expect(input).toHaveAttribute('inputmode', 'decimal')
    await input.focus()
    for (const step of steps) {
      if (step.type) await page.keyboard.type(step.type)
      else if (step.paste) await paste(input, step.paste)
      else await input.fill('')
      await expect(input).toHaveValue(step.shown)
      await expect(value).toHaveText(step.value)
    }
    await input.blur()
    await expect(input).toHaveValue(left)
    await expect(value).toHaveText(left)
  })
}

test('typing after a first tap replaces the value, and a second tap sets the caret', async ({ page }) => {
  for (const title of ['pro-number-field', 'lo-number-input', 'lo-stepper, without buttons']) {
    const { input, value } = caseOf(page, title)
    // At the left edge of the digits.
    await input.tap({ position: { x: 4, y: 10 } })
    await page.keyboard.type('3.4')
    await expect(value).toHaveText('3.4')
    await input.tap({ position: { x: 4, y: 10 } })
    await page.keyboard.press('End')
    await page.keyboard.type('9')
    await expect(value).toHaveText('3.49')
  }
})

test('a box for whole numbers drops the digits after a point', async ({ page }) => {
  const { input, value } = caseOf(page, 'lo-number-input, integer')
  await input.tap()
  await page.keyboard.type('5.78')
  await expect(value).toHaveText('5')
  await input.blur()
  await expect(input).toHaveValue('5')
})

test('in a field that the screen controls, digits and points arrive in the order of the keys', async ({
  page,
}) => {
  for (const title of ['lo-number-input, asyncChange', 'pro-number-field, asyncChange']) {
    const { input, value } = caseOf(page, title)
    await input.tap()
    await page.keyboard.type('1234.05')
    await expect(input).toHaveValue('1234.05')
    await expect(value).toHaveText('1234.05')
  }
})

test('numbers from an input method arrive, even if the field is left while composing', async ({ page }) => {
  for (const title of ['pro-number-field', 'lo-number-input', 'lo-stepper']) {
    const { input, value } = caseOf(page, title)
    await input.tap()
    await compose(page, '12', '１２')
    await expect(value).toHaveText('12')
    await compose(page, '3')
    await input.blur()
    await expect(value).toHaveText(title === 'lo-stepper' ? '100' : '123')
  }
})

test('a refused digit leaves the caret where it was', async ({ page }) => {
  const { input } = caseOf(page, 'lo-number-input')
  await input.fill('12345678')
  await input.press('Home')
  await input.press('ArrowRight')
  await page.keyboard.type('9')
  await input.press('Delete')
  await page.keyboard.type('0')
  await expect(input).toHaveValue('10345678')
})

test('leaving an empty box sets its lowest value, unless it may stay empty', async ({ page }) => {
  const amount = caseOf(page, 'lo-number-input')
  await amount.input.fill('')
  await amount.input.blur()
  await expect(amount.value).toHaveText('0')

  const free = caseOf(page, 'lo-number-input, isEmptyValue')
  await free.input.fill('-5')
  await free.input.blur()
  await expect(free.value).toHaveText('-5')
  await free.input.fill('')
  await free.input.blur()
  await expect(free.input).toHaveValue('')
  await expect(free.value).toHaveText('""')
})

test('the stepper stops at its limit and says so', async ({ page }) => {
  const { value } = caseOf(page, 'lo-stepper')
  const events = caseOf(page, 'Events').value
  const plus = page.getByRole('button', { name: '增加' }).first()
  await plus.tap()
  await expect(value).toHaveText('100')
  await plus.tap({ force: true })
  await expect(events).toContainText('overlimit')
  await expect(value).toHaveText('100')
})

test('the keypad never leaves a lone point', async ({ page }) => {
  const { value } = caseOf(page, 'lo-number-keyboard')
  const keys = page.locator('.keypad-keys')
  for (const key of ['.', '.', '2', '5']) await keys.getByRole('button', { name: key, exact: true }).tap()
  await expect(value).toHaveText('0.25')
  for (let i = 0; i < 4; i++) await keys.getByRole('button', { name: '删除' }).tap()
  await expect(value).toHaveText('0')
})
