import { effectScope } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { readNumber, toFixedParseNumber, unitFactor } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import type { PickerDefinition, usePicker } from '@/bill-common/goods-picker/usePicker'
import { isUnitFixed, type AmountRow } from '@/bill-common/line-list/cell'
import type { EditedHouses } from '@/bill-common/line-list/linePopups'
import { markEdited, removeLine } from '@/bill-common/lines'
import { sheet } from '@/ui/popups/choices'
import { readField, writeField } from '@/ui/rows/fieldPlace'
import type { Bill } from '../../../practice-server/types'
import { createWorld } from '../../../practice-server/world'
import {
  amountFields,
  familyOf,
  hand,
  openBill,
  saveEdit,
  sayLines,
  settle,
  shownFamilies,
  wrongMoneys,
  type Line,
  type Popup,
  type Said,
  type Screen,
} from './billUser'
import { findBills, practice, type AnyFamily } from './practicePhone'

// Edits and saves a bill of each family the way users do. The figures on the screen must match those that the server
// stores and those shown after the next reading, and each money must be its price times the amount.

vi.mock('axios', () => import('./practiceAxios'))
vi.mock('vant', async (original) => ({
  ...(await original<object>()),
  showDialog: () => Promise.resolve(),
}))
vi.mock('@/core/state/auth', () => ({ $qyAuth: () => true, $qySysAuth: () => true }))

/** Labels of values that only the server calculates when it stores a line. */
const serversOwn: Partial<Record<string, RegExp>> = {
  centerInside4cld: /金额/,
  insideMoveBill: /[价额]/,
  salesOut: /成本/,
  shopMoveOut: /成本/,
  stockApply: /分派状态/,
}

/** Returns what a screen shows of each of the goods, regardless of the order of its lines. */
async function sayGoods(screen: Screen): Promise<Said> {
  const names = screen.lines().map(({ goodsDTO }) => goodsDTO?.name ?? '')
  const said = (await sayLines(screen)).map((ofLine, place) => [names[place], ofLine] as const)
  const sorted = said.sort((one, other) => (JSON.stringify(one) < JSON.stringify(other) ? -1 : 1))
  return Object.fromEntries(
    sorted.flatMap(([name, ofLine], place) => {
      const twins = sorted.slice(0, place).filter(([before]) => before === name).length
      return Object.entries(ofLine).map(([label, figure]) => [`${name}${twins || ''} ${label}`, figure])
    }),
  )
}

/** Types figures into the line's amount, one after another. Where 0 is refused, types 1. */
async function type({ content: { cell } }: Screen, line: Line, ...figures: unknown[]): Promise<void> {
  const row = cell.rows.find(
    (one): one is AmountRow<Line> =>
      'field' in one &&
      amountFields.includes(one.field) &&
      (one.shown?.(line) ?? true) &&
      !one.locked?.(line),
  )
  if (!row) return
  const before = { ...line }
  const write = (figure: unknown) => {
    writeField(line, row, figure)
    markEdited(line)
    row.change?.(line)
  }
  figures.forEach(write)
  await settle(
    async () => {
      try {
        await cell.leave?.(line, row.field, before)
      } catch {
        write(1)
      }
    },
    (popup) => popup?.decline(),
  )
}

/** Requisitions have only a reference price. */
const pricesOf = (line: Line) => ('consultPrice' in line ? ['consultPrice'] : ['price', 'costPrice'])

/** Chooses the next unit, and returns the prices that were not converted to it. */
async function changeUnit({ content: { cell } }: Screen, line: Line): Promise<string[]> {
  const row = cell.rows.find((one) => 'changeUnit' in one && one.changeUnit && !isUnitFixed(one, line))
  if (!row || !('changeUnit' in row)) return []
  const before = { ...line }
  await settle(
    () => row.changeUnit?.(line),
    () => {
      sheet.shown = false
      const units = sheet.actions
      const place = units.findIndex(({ id }) => id === line.unitDTO?.id)
      sheet.answer(units[(place + 1) % units.length] ?? {})
    },
  )
  markEdited(line)
  const factor = unitFactor(line.unitDTO, before.unitDTO)
  return pricesOf(line)
    .filter((price) => {
      const [due, is] = [readNumber(before[price]) * factor, readNumber(line[price])]
      return Math.abs(is - due) > 0.01 + 0.01 * due
    })
    .map(
      (price) => `${price} ${before[price]}/${before.unitDTO?.name} → ${line[price]}/${line.unitDTO?.name}`,
    )
}

/** Changes a value in the line editor. */
async function edit(
  { content: { cell } }: Screen,
  line: Line,
  label: RegExp,
  valueOf: (value: unknown) => unknown,
): Promise<void> {
  markEdited(line)
  await settle(
    () => cell.edit?.(line),
    (popup) =>
      popup &&
      saveEdit(popup, (copy, rows) => {
        const row = rows.find(
          (one) =>
            (one.kind === 'number' || one.kind === 'switch') &&
            label.test(one.label) &&
            (one.shown?.(copy) ?? true) &&
            !one.disabled?.(copy),
        )
        if (row?.kind !== 'number' && row?.kind !== 'switch') return
        writeField(copy, row, valueOf(readField(copy, row)))
        row.change?.(copy)
      }),
  )
}

/** Picks goods that the bill has already, with another amount. */
async function pick({ content }: Screen, { goodsDTO, ...line }: Line, amount: string): Promise<void> {
  const icon = content.icons().find(({ label, shown = true }) => shown && label === '添加品项')

  /** Answers each page that opens, including pages over pages. */
  async function user(popup?: Popup): Promise<unknown> {
    if (!popup) {
      sheet.shown = false
      return sheet.answer(sheet.actions[0] ?? {})
    }
    if ('options' in popup.props) {
      const { lines, options } = popup.props as { lines: Line[]; options: EditedHouses<Line> }
      const house = options.houseOf(line as Line) ?? {}
      let filled = lines
      await settle(async () => (filled = (await options.fill?.(house, lines)) ?? lines), user)
      return hand(popup, options.fill ? { lines: filled } : { house, lines }, user)
    }
    if (!('picker' in popup.props)) return popup.decline()
    const { picker, definition } = popup.props as {
      picker: ReturnType<typeof usePicker<Line>>
      definition: PickerDefinition<Line>
    }
    const { list } = picker
    const find = () => list.data.find((one) => one.goodsDTO?.id === goodsDTO?.id)
    await list.open()
    while (!find() && !list.loadFinished) await list.loadMore()
    const row = find()
    if (row) {
      await picker.activate(row)
      Object.assign(row, { [definition.amount]: amount })
      definition.changeAmount?.(row)
    }
    return hand(popup, undefined, user)
  }
  await settle(() => icon?.tap(), user)
}

/** The user's actions on a line, in this order. Each may return messages about wrong figures. */
const deeds: Record<string, (screen: Screen, line: Line) => Promise<string[] | void>> = {
  'types an amount': (screen, line) => type(screen, line, '', toFixedParseNumber(7.1234, store.sysPointSize)),
  async 'types another amount, and chooses another unit'(screen, line) {
    await type(screen, line, '', '20')
    return changeUnit(screen, line)
  },
  'changes the unit again': changeUnit,
  'makes it a gift': (screen, line) => edit(screen, line, /赠送/, () => true),
  'undoes the gift': (screen, line) => edit(screen, line, /赠送/, () => false),
  'types a price': (screen, line) => edit(screen, line, /含税单价|非税单价/, () => 3.21),
  'picks more of it': (screen, line) => pick(screen, line, '30'),
  'empties the amount, and leaves it at 0': (screen, line) => type(screen, line, '', 0),
  'types an amount again': (screen, line) => type(screen, line, '', '4'),
  async 'removes it, and picks it again'(screen, line) {
    if (!screen.content.canDelete?.() || screen.content.cell.locks?.removal?.(line)) return
    removeLine(screen.bill.lines, line)
    await pick(screen, line, '5')
  },
}

beforeEach(() => {
  practice.world = createWorld()
})

/** Opens the newest bill of a family that can be edited. */
async function openNewest(name: string, bills: readonly Bill[]): Promise<Screen | undefined> {
  for (const { id, details } of [...bills].reverse()) {
    const screen = details.length > 0 && details.length < 50 && (await openBill(name, { id }))
    if (screen && screen.bill.isEditable()) return screen
  }
}

const plays = [2, 4].flatMap((sysPointSize) => shownFamilies.map((name) => ({ name, sysPointSize })))

it.each(plays)('$name, amounts with $sysPointSize decimals', { timeout: 60000 }, ({ name, sysPointSize }) =>
  effectScope().run(async () => {
    store.SETSTATE({ sysPointSize, sysMoneyPointSize: 2 })
    const family = familyOf(name) as AnyFamily
    const bills = await findBills(family)
    const screen = await openNewest(name, bills)
    const { save } = family.requests
    if (!screen || !save) throw new Error('there is no bill to work on')
    const { bill } = screen
    const wrong: string[] = []
    for (const [deed, work] of Object.entries(deeds)) {
      const [line] = screen.lines()
      const faults = (line && (await work(screen, line))) ?? []
      const shown = await sayGoods(screen)
      await bill.send((content) => save(bill.id, content))
      await bill.read()
      const found = await sayGoods(screen)
      const stored = bills.find(({ id }) => id === bill.id)?.details as Line[]
      const others = Object.keys({ ...shown, ...found }).filter(
        (label) => !(serversOwn[name]?.test(label) ?? false) && String(shown[label]) !== String(found[label]),
      )
      wrong.push(
        ...faults.map((fault) => `${deed}: ${fault}`),
        ...stored.flatMap((line) => wrongMoneys(name, line)).map((money) => `${deed}: ${money}`),
        ...others.map((label) => `${deed}: ${label} ${shown[label]} → ${found[label]}`),
      )
    }
    expect(wrong).toEqual([])
  }),
)
