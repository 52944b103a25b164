/**
 * Builds and serves the pages, runs every file in `scripts/bench/` and prints its figures. Each exports
 *
 *   export async function bench({ browser, baseUrl }) { return [{ name, value, unit, aim }] }
 *
 * where `aim`, if there is one, is the highest value that is still fine. What a user waits for is measured
 * with the processor slowed four times: a fast machine would hide what a cheap phone suffers from.
 */
import { chromium } from '@playwright/test'
import { readdir } from 'node:fs/promises'
import { preview } from 'vite'
import { findChromium } from './chromium.mjs'
import { freePort, run } from './run.mjs'

const folder = new URL('bench/', import.meta.url)

function print({ name, value, unit, aim }) {
  const verdict =
    aim === undefined ? '' : `  (aim ${Number(aim.toFixed(1))}: ${value <= aim ? 'met' : 'MISSED'})`
  console.log(`  ${name.padEnd(44)} ${value.toFixed(1).padStart(9)} ${unit}${verdict}`)
}

async function main() {
  if ((await run('vite', ['build', '--logLevel', 'warn'])) !== 0) throw new Error('the build failed')
  const port = await freePort()
  const server = await preview({ preview: { port, strictPort: true }, logLevel: 'warn' })
  const browser = await chromium.launch({
    executablePath: findChromium(),
    args: process.getuid?.() === 0 ? ['--no-sandbox'] : [],
  })
  try {
    for (const file of (await readdir(folder)).filter((name) => name.endsWith('.mjs')).sort()) {
      console.log(`\n${file}`)
      const { bench } = await import(new URL(file, folder).href)
      const figures = await bench({ browser, baseUrl: `http://localhost:${port}` }).catch((error) => {
        console.log(`  ${error.message}`)
        return []
      })
      figures.forEach(print)
    }
  } finally {
    await browser.close()
    await server.close()
  }
}

// Figures are for reading: they never fail a build.
await main().catch((error) => console.log(`No figures: ${error.message}`))
