import { expect, test } from '@playwright/test'

test('a page that fails can be requested again, and the list loads to its end', async ({ page }) => {
  await page.goto('/src/gallery/?section=QyLists')
  await page.getByRole('button', { name: '加载' }).click()

  // The gallery fails every third request; the list has 65 bills.
  const end = async () => page.getByText('单据').last().scrollIntoViewIfNeeded()
  const retry = page.getByText('请求失败，点击重新加载')
  await expect(page.getByText('单据 20', { exact: true })).toBeAttached()
  await end()
  await expect(page.getByText('单据 40', { exact: true })).toBeAttached()
  await end()
  await expect(retry).toBeVisible()
  await expect(page.locator('.van-list__loading')).toHaveCount(0)

  await retry.click()
  await expect(page.getByText('单据 60', { exact: true })).toBeAttached()
  await expect(retry).toHaveCount(0)
  await end()
  await expect(page.getByText('没有更多了')).toBeVisible()
  await expect(page.getByText(/^单据 \d+$/)).toHaveCount(65)
})
