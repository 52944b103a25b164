import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { toFixedParseNumber } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import type { Family } from '@/bill-common/family'
import { isUnitFixed, type AmountRow } from '@/bill-common/line-list/cell'
import type { Codes, Search } from '@/bill-common/line-list/search'
import type { BillLine } from '@/bill-common/lines'
import { sheet } from '@/bill-common/popups/choices'
import { openPopups } from '@/bill-common/popups/popups'
import { readField, writeField } from '@/bill-common/rows/fieldPlace'
import type { Row } from '@/bill-common/rows/rows'
import { countOne, endCount, type ScanCount } from '@/bill-common/scan/count'
import { useBillEditor, type AnyBill } from '@/bill-common/useBillEditor'

// Whatever is done with a line, the screen, the request and the screen after the next reading say the same, and a unit
// that is taken back changes nothing. The user here has more patience than sense, and taps through the cells,
// editors, scanners and scales of all families. RUNS=200 gives him more time.

type Line = BillLine & Record<string, unknown>
type Popup = (typeof openPopups)[number]
type Said = Record<string, unknown>

/** Has an answer to any question about units, rates, codes and bills. */
const server = vi.hoisted(() => ({ bill: {} as object, answers: {} as Record<string, unknown> }))

vi.mock('@/core/state/auth', () => ({ $qyAuth: () => true, $qySysAuth: () => true }))
// Some scans save at once; here the test does.
vi.mock('@/bill-common/actions', async (original) => ({
  ...(await original<object>()),
  runSteps: () => Promise.resolve(),
}))
vi.mock('@/server/http', async (original) => {
  const answerOf = (key: string) => server.answers[key] ?? [structuredClone(server.bill)]
  const answer = new Proxy({}, { get: (_, key) => (key === 'then' ? undefined : answerOf(String(key))) })
  const request = () => Promise.resolve(answer)
  return {
    ...(await original<object>()),
    $qyHttp: { requestGet: request, requestPost: request, requestPut: request, requestDel: request },
  }
})

const contents = import.meta.glob<Record<string, unknown>>('./*/content.ts', { eager: true })
const families = import.meta.glob<Record<string, unknown>>('./*/family.ts', { eager: true })

/** What the server alone finds, and so may be another figure after each save. */
const serversOwn: Partial<Record<string, RegExp>> = { salesOut: /成本/, shopMoveOut: /成本/ }

const [id, businessDate, chosen] = ['bill', 1700000000000, { id: 'c', name: 'chosen' }]
const header = { id, businessDate, billState: 0, shopDTO: chosen, inShopDTO: chosen, rdcDTO: chosen }

const units = [1, 12, 500].map((value) => ({ id: `u${value}`, name: `u${value}`, value }))
const taxes = [0, 0.005, 0.06, 0.13].map((tax) => ({ tax }))
const decimals = [
  [2, 2],
  [0, 2],
  [3, 2],
  [2, 3],
  [0, 0],
] as const

/** A line under all names that servers have for its figures. */
function lineOf(amount: number, price: number, rate: number): object {
  const round = (figure: number) => toFixedParseNumber(figure, store.sysPointSize)
  const [money, taxPrice] = [round(price * amount), round(price * (1 + rate))]
  const moneyWithTax = round(taxPrice * amount)
  const [taxMoney, notFreightMoney] = [round(moneyWithTax - money), round(moneyWithTax / (1 + rate))]
  return {
    id: 'line',
    goodsDTO: { id: 'g', name: 'rice', code: '1', hasAssistUnit: true, assistUnitRatio: 1, countValue: 1 },
    unitDTO: units[1],
    ...{ giftFlag: false, canChangePriceFlag: true, canChangeTaxFlag: true },
    ...{ busUnitAmount: amount, busUnitInAmount: amount, busUnitOutAmount: amount, rawAmount: amount * 100 },
    ...{ price, taxPrice, consultPrice: price, consultTaxPrice: taxPrice, priceWithTax: taxPrice },
    ...{ tax: rate, taxes: rate, sendTaxes: rate, costTaxes: rate, consultTax: rate },
    ...{ finalTaxes: rate, inquiryTaxes: rate },
    ...{ money, moneyWithTax, taxMoney },
    ...{ inMoney: money, inMoneyWithTax: moneyWithTax, taxInMoney: taxMoney },
    ...{ outMoney: money, outMoneyWithTax: moneyWithTax, taxOutMoney: taxMoney },
    ...{ sendMoney: money, sendMoneyWithTax: moneyWithTax, sendTaxMoney: taxMoney },
    ...{ noTaxCostMoney: money, costMoneyWithTax: moneyWithTax, costTaxMoney: taxMoney },
    ...{ consultMoney: money, consultMoneyWithTax: moneyWithTax, consultTaxMoney: taxMoney },
    additional: {
      ...{ notFreightMoney, notFreightMoneyWithTax: moneyWithTax },
      ...{ notFreightPrice: round(notFreightMoney / amount), notFreightTaxPrice: taxPrice },
    },
  }
}

/** Waits for what a tap does, while the user answers what it asks. Declines are answers too. */
async function settle(work: () => unknown, user: (popup?: Popup) => unknown): Promise<void> {
  let isDone = false
  const end = Promise.resolve()
    .then(work)
    .then(
      () => (isDone = true),
      () => (isDone = true),
    )
  for (let turn = 0; turn < 400 && !isDone; turn += 1) {
    const popup = sheet.shown ? undefined : openPopups.pop()
    if (sheet.shown || popup) await user(popup)
    await null
  }
  if (!isDone) throw new Error('nobody answers')
  await end
}

/** Always the same for a seed, so that what fails can be looked at again. */
function dice(seed: number) {
  let state = seed
  const next = () => (state = (state * 48271) % 2147483647) / 2147483647
  return {
    next,
    pick: <T>(list: readonly T[]): T => list[Math.floor(next() * list.length)] as T,
    figure: (most: number) => toFixedParseNumber(next() * most, store.sysPointSize) || 1,
  }
}

/** Works on a bill with one line, and says where its figures disagree. */
async function play(name: string, seed: number): Promise<string | undefined> {
  const { next, pick, figure } = dice(seed)
  const family = Object.values(families[`./${name}/family.ts`] ?? {}).find(
    (made): made is Family<object, BillLine> => typeof made === 'object' && !!made && 'isEditable' in made,
  )
  const readBill = async (): Promise<AnyBill> => {
    const read = useBillEditor(family as Family<object, BillLine>, 'bill')
    await read.read()
    return read
  }
  server.bill = { ...header, details: [lineOf(figure(50), figure(100), pick(taxes).tax)] }
  server.answers = { units, taxes }
  const bill = await readBill()
  const line = () => bill.lines[0] as Line

  /** Whatever a family's content wants to know beside the bill. */
  const mode = {
    ...{ isMerged: () => false, follow: () => {}, store: () => {}, stored: [], left: [] },
    lines: () => bill.lines,
    take: (lines: Line[]) => (bill.lines = lines),
  }
  const contentOf = contents[`./${name}/content.ts`]?.contentOf as (
    ...known: unknown[]
  ) => ContentDefinition<object, Line>
  const { cell, icons } = contentOf(
    bill,
    Object.assign(() => false, mode, { counted: mode }),
  )
  const done: string[] = []

  async function scanInto(popup: Popup): Promise<void> {
    const { lines, count, codes, search } = popup.props as {
      lines: Line[]
      count?: ScanCount<Line>
      codes?: Codes<Line>
      search: Search<Line>
    }
    const scanned = { goodsDTO: { id: 'g', countValue: pick([1, 3, 12]) }, unitDTO: pick(units) } as Line
    server.answers.billAndDetails = [scanned]
    done.push(`scan ${scanned.goodsDTO?.countValue} ${scanned.unitDTO?.id}`)
    const [first] = lines
    if (count && first) {
      countOne(first, scanned)
      count.follow(first)
      endCount(first, count)
    } else await settle(() => codes?.take('6901', Object.assign(search, { house: { id: 'h' } })), answer)
    popup.answer(lines)
  }

  async function editIn(popup: Popup): Promise<void> {
    const { line: copy, rows, save } = popup.props as { line: Line; rows: Row<Line>[]; save?(): unknown }
    const row = pick(rows.filter((one) => (one.shown?.(copy) ?? true) && !one.disabled?.(copy)))
    if (row?.kind === 'show' && row.label.includes('税率')) await settle(() => row.tap?.(copy), answer)
    if (row?.kind === 'number' || row?.kind === 'switch') {
      const value = row.kind === 'switch' ? !readField(copy, row) : next() < 0.1 ? 0 : figure(100)
      done.push(`${row.label} ${value}`)
      writeField(copy, row, value)
      row.change?.(copy)
    }
    await save?.()
    popup.answer(undefined)
  }

  /** Answers whatever is open. */
  function answer(popup?: Popup): unknown {
    if (popup && ('count' in popup.props || 'search' in popup.props)) return scanInto(popup)
    if (popup) return 'rows' in popup.props ? editIn(popup) : popup.decline()
    sheet.shown = false
    const choice = pick(sheet.actions)
    done.push(`choose ${choice.name}`)
    return sheet.answer(choice)
  }

  /** All that the line's cell and its editor say. */
  async function screen(): Promise<Said> {
    const said: Said = {}
    const say = (row: AmountRow<Line> | Extract<Row<Line>, { kind: 'number' }>, record: Line) => {
      const value = readField(record, row)
      said[row.label || row.field] = row.rounds
        ? toFixedParseNumber(value, store.sysPointSize)
        : Number(value)
    }
    for (const row of cell.rows) {
      if (!(row.shown?.(line()) ?? true)) continue
      if ('field' in row) say(row, line())
      else said[row.label] = row.text(line())
    }
    await settle(
      () => cell.edit?.(line()),
      (popup) => {
        const { line: copy, rows } = popup?.props as { line: Line; rows: Row<Line>[] }
        for (const row of rows) {
          if (!(row.shown?.(copy) ?? true)) continue
          if (row.kind === 'number') say(row, copy)
          if (row.kind === 'show') said[row.label] = row.text?.(copy)
        }
        popup?.decline()
      },
    )
    return said
  }

  async function act(): Promise<void> {
    const row = pick(
      cell.rows.filter((one): one is AmountRow<Line> => 'field' in one && (one.shown?.(line()) ?? true)),
    )
    const chance = next()
    if (chance < 0.1 && cell.weigh) {
      const weight = figure(30)
      done.push(`weigh ${weight}`)
      await settle(
        () => cell.weigh?.(line()),
        (popup) => popup?.answer(weight),
      )
    } else if (chance < 0.2) {
      const icon = pick(icons?.().filter(({ label }) => /扫码|搜索/.test(label)) ?? [])
      await settle(() => icon?.tap(), answer)
    } else if (chance < 0.4) {
      if (row && !isUnitFixed(row, line())) await settle(() => row.changeUnit?.(line()), answer)
    } else if (chance < 0.6) {
      await settle(() => cell.edit?.(line()), answer)
    } else if (row && !row.locked?.(line())) {
      const value = figure(pick([3, 50, 2000]))
      done.push(`${row.label || row.field} ${value}`)
      writeField(line(), row, value)
      row.change?.(line())
      await settle(() => cell.leave?.(line(), row.field, true), answer)
    }
  }

  /** Another unit, and the present one again. */
  async function lookElsewhere(): Promise<void> {
    const present = line().unitDTO
    const unitRow = cell.rows.find((row) => 'changeUnit' in row || ('tap' in row && row.label === ''))
    for (const unit of [pick(units), present]) {
      server.answers.units = [unit]
      if (unitRow && 'changeUnit' in unitRow) await settle(() => unitRow.changeUnit?.(line()), answer)
      else if (unitRow && 'tap' in unitRow) await settle(() => unitRow.tap?.(line()), answer)
    }
    server.answers.units = units
  }

  async function saveAndReadAgain(): Promise<void> {
    const { detailMdf } = JSON.parse(JSON.stringify(bill.payload())) as { detailMdf: Line[] }
    server.bill = { ...server.bill, details: detailMdf }
    bill.lines = (await readBill()).lines
  }

  const differences = (one: Said, other: Said) =>
    Object.keys(one)
      .filter((label) => !Object.is(one[label], other[label]) && !serversOwn[name]?.test(label))
      .map((label) => `${label} ${one[label]} → ${other[label]}`)

  for (let step = 0; step < 8 && bill.lines.length; step += 1) {
    await act()
    if (!bill.lines.length) break
    Object.assign(line(), { changeType: 'edit' })
    const [own] = bill.lines
    const before = await screen()
    await lookElsewhere()
    const back = differences(before, await screen())
    await saveAndReadAgain()
    const read = differences(before, await screen())
    if (own) bill.lines = [own]
    if (back.length || read.length) {
      return `${name} ${seed}: unit back ${back}, read again ${read}, after ${done.join('; ')}`
    }
  }
  return undefined
}

it('says the same of a line on the screen, in the request and at the next reading', async () => {
  const faults: string[] = []
  const runs = Number(process.env.RUNS ?? 5)
  await effectScope().run(async () => {
    for (let run = 0; run < runs; run += 1) {
      const [sysPointSize, sysMoneyPointSize] = decimals[run % decimals.length] ?? [2, 2]
      store.SETSTATE({ sysPointSize, sysMoneyPointSize })
      for (const path of Object.keys(contents)) {
        const name = path.split('/')[1] ?? ''
        const fault = await play(name, (run + 1) * 7919)
        if (fault) faults.push(fault)
      }
    }
  })
  expect(faults).toEqual([])
}, 600000)
