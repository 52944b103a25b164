import type { Page } from '@playwright/test'

/** Types with an input method: the keys are composed first, then replaced by the chosen text. */
export async function compose(page: Page, keys: string, chosen?: string): Promise<void> {
  const browser = await page.context().newCDPSession(page)
  for (let end = 1; end <= keys.length; end++) {
    const text = keys.slice(0, end)
    await browser.send('Input.imeSetComposition', { text, selectionStart: end, selectionEnd: end })
  }
  if (chosen !== undefined) await browser.send('Input.insertText', { text: chosen })
  await browser.detach()
}
