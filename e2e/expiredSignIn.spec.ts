import type { Page } from '@playwright/test'
import { answer, button, lineOf, press, services } from './support/bill'
import { openTransfer } from './support/centreTransfers'
import { expect, test, type Practice } from './support/practice'
import { enterPassword } from './support/signIn'

/** Refuses a background request, so that the sign-in expires whatever is open. */
async function expire(page: Page, practice: Practice): Promise<void> {
  await practice.refuse({ path: '/systemParams/version' }, { errorCode: '402' })
  await (
    await services(page)
  ).evaluate(({ $qyApi }) => {
    void $qyApi('common.getVersionUpdate')({ loading: false }).then(() => {})
  })
  await answer(page, '登录超时，请重新登录！')
  await expect(button(page, '登录')).toBeVisible()
}

/** Returns the elements that could be tapped although they don't belong to the sign-in screen. */
const strangers = (page: Page) =>
  page.evaluate(() => {
    const found = new Set<string>()
    for (let x = 5; x < innerWidth; x += 20) {
      for (let y = 5; y < innerHeight; y += 20) {
        const spot = document.elementFromPoint(x, y)
        if (spot && !spot.closest('.sign-in') && !spot.matches('html, body, #app')) found.add(spot.className)
      }
    }
    return [...found]
  })

interface Overlay {
  open: (page: Page) => Promise<unknown>
  /** Text on the screen that must be there again after the sign-in. */
  kept?: string
}

const overlays: Record<string, Overlay> = {
  question: { open: (page) => press(page, '保存') },
  picture: {
    open: async (page) =>
      (await services(page)).evaluate(({ $qyImagePreview }) => void $qyImagePreview(['/favicon.ico'])),
  },
  paySheet: {
    open: async (page) =>
      (await services(page)).evaluate(({ $qyPay }) => {
        void $qyPay({ money: 5, payer: '王芳', payee: '李强', payTypes: ['alipay'] })
      }),
  },
  messages: {
    open: async (page) =>
      (await services(page)).evaluate(({ $qyToast, $qyNotify }) => {
        void $qyToast.top({ message: '土豆', duration: 60_000 })
        void $qyNotify({ message: '土豆', duration: 60_000 })
      }),
  },
  actions: { open: (page) => button(page, '更多').click(), kept: '复制单据' },
  units: { open: (page) => lineOf(page, '土豆').locator('.unit').last().click(), kept: '取消' },
  dates: { open: (page) => page.getByText('业务日期').click(), kept: '取消' },
  goodsAndKeypad: {
    async open(page) {
      await button(page, '添加品项').click()
      await page.locator('.picker-row').first().click()
    },
    kept: '下一个',
  },
  scale: {
    async open(page) {
      await lineOf(page, '土豆').getByRole('button', { name: '称重' }).click()
      await page.locator('.van-switch').click()
    },
    kept: '正在搜索附近的电子秤',
  },
}

test('an expired sign-in hides everything that is open over a bill, until its user is back', async ({
  page,
  practice,
}) => {
  await openTransfer(page, practice)
  const popup = page.locator('.van-popup:visible, .van-image-preview:visible')
  for (const [name, { open, kept }] of Object.entries(overlays)) {
    await test.step(name, async () => {
      await open(page)
      await expect(popup.first()).toBeVisible()
      await expire(page, practice)
      // Messages fade out.
      await expect.poll(() => strangers(page)).toEqual([])
      await expect(page.locator('body')).not.toContainText('土豆', { useInnerText: true })

      await enterPassword(page)
      await expect(page.getByText('明细：2')).toBeVisible()
      if (kept) await expect(page.getByText(kept, { exact: true })).toBeVisible()
      await page.reload()
      await expect(page.getByText('明细：2')).toBeVisible()
    })
  }
})
