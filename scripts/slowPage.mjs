/** Lets a page run at about the speed of a cheap phone. */
export async function slowDown(page, times = 4) {
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: times })
}
