/**
 * Throws faults at every request of every action of the bill families, and tells where the back office then
 * holds something else than it should, or the user was told something that isn't so:
 *
 *   npm run faults                       all families
 *   npm run faults stockInBill 审核      one of them, and only actions with this in their name
 *   npm run faults "" "" unanswered      one kind of fault: refused, expired, unsent, unanswered or left
 *
 * It takes minutes for each family. `scripts/faults/families/` has a file for each, named after its list.
 */
import { chromium } from '@playwright/test'
import { readdir } from 'node:fs/promises'
import { availableParallelism } from 'node:os'
import { preview } from 'vite'
import { findChromium } from './chromium.mjs'
import { cleanRun, difference, faultsFor, faultyRun } from './faults/runs.mjs'
import { unpackPhone } from './faults/user.mjs'
import { freePort, run } from './run.mjs'

const folder = new URL('faults/families/', import.meta.url)

async function findActions(wantedFamily, wantedName = '') {
  const routes = (await readdir(folder)).map((file) => file.replace(/\.mjs$/, ''))
  const wanted = routes.filter((route) => !wantedFamily || route === wantedFamily)
  if (!wanted.length) throw new Error(`no family "${wantedFamily}"; there are ${routes.join(', ')}`)
  const families = await Promise.all(
    wanted.map(async (list) => {
      const { family, actions } = await import(new URL(`${list}.mjs`, folder).href)
      return actions.map((action) => ({ ...action, family: { ...family, list } }))
    }),
  )
  return families.flat().filter(({ name }) => name.includes(wantedName))
}

/** Mostly they wait, for a message to go away or for the server. */
const phoneCount = Number(process.env.PHONES) || availableParallelism()

/** Hands each phone the next job as soon as it is free. */
async function inParallel(phones, jobs, work) {
  const rest = [...jobs]
  const next = async (phone) => {
    for (let job = rest.shift(); job; job = rest.shift()) await work(phone, job)
  }
  await Promise.all(phones.map(next))
}

const describe = ({ action, fault, wrong }) =>
  `${action.family.list} ${action.name}, ${fault ? `${fault.mode} ${fault.key}` : 'without a fault'}: ${wrong}`

function print(failure) {
  const { clean, tries = [], held } = failure
  console.log(`\n${describe(failure)}`)
  for (const { seen, place } of tries)
    console.log(`      ${seen.join(' | ').replaceAll('\n', ' ')} → ${place}`)
  const parts = clean && held && difference(clean, failure)
  if (parts) console.log(`      due: …${parts.due}…\n      got: …${parts.got}…`)
}

async function main() {
  const [family, name, wantedMode] = process.argv.slice(2)
  const actions = await findActions(family, name)
  if ((await run('vite', ['build', '--mode', 'e2e', '--logLevel', 'warn'])) !== 0) return 1
  const port = await freePort()
  const server = await preview({
    mode: 'e2e',
    preview: { port, strictPort: true, headers: { 'Cache-Control': 'max-age=86400' } },
    logLevel: 'warn',
  })
  const browser = await chromium.launch({
    executablePath: findChromium(),
    args: process.getuid?.() === 0 ? ['--no-sandbox'] : [],
  })
  const faults = []
  const failures = []
  const judge = (result) => {
    if (!result.wrong) return
    failures.push(result)
    print(result)
  }
  try {
    const phones = await Promise.all(
      Array.from({ length: phoneCount }, () => unpackPhone(browser, `localhost:${port}`)),
    )
    await inParallel(phones, actions, async (phone, action) => {
      const clean = await cleanRun(phone, action)
      judge({ action, ...clean })
      if (clean.wrong) return
      const wanted = faultsFor(clean).filter(({ mode }) => mode === (wantedMode ?? mode))
      faults.push(...wanted.map((fault) => ({ action, clean, fault })))
    })
    console.log(`${actions.length} actions, ${faults.length} faults`)
    await inParallel(phones, faults, async (phone, job) =>
      judge({ ...job, ...(await faultyRun(phone, job)) }),
    )
  } finally {
    await browser.close()
    await server.close()
  }
  if (!failures.length) {
    console.log('All of them end as they should')
    return 0
  }
  console.log(`\n${failures.length} went wrong:`)
  for (const line of failures.map(describe).sort()) console.log(`  ${line}`)
  return 1
}

process.exitCode = await main().catch((error) => {
  console.error(error.message)
  return 1
})
