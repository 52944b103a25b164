import { flushPromises, mount, type VueWrapper } from '@vue/test-utils'
import { effectScope, reactive } from 'vue'
import { expect, it, vi } from 'vitest'
import { toFixedParseNumber } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import type { PickerDefinition, usePicker } from '@/bill-common/goods-picker/usePicker'
import { isUnitFixed, type AmountRow, type CellDefinition } from '@/bill-common/line-list/cell'
import type { EditedHouses } from '@/bill-common/line-list/linePopups'
import LineCell from '@/bill-common/line-list/LineCell.vue'
import type { Codes, Search } from '@/bill-common/line-list/search'
import { liveLines, markEdited, type House, type LineChanges } from '@/bill-common/lines'
import { screenTags } from '@/ui/kit/screenTags'
import { startTags } from '@/ui/kit/startTags'
import { sheet } from '@/ui/popups/choices'
import { readField, writeField } from '@/ui/rows/fieldPlace'
import RecordRows from '@/ui/rows/RecordRows.vue'
import type { Row } from '@/ui/rows/rows'
import { WrongAmount } from '@/ui/rows/wrongAmount'
import type { CameraScan } from '@/bill-common/scan/camera'
import { countOne, endCount, type ScanCount } from '@/bill-common/scan/count'
import { $qyNative } from '@/device/bridge'
import {
  amountFields,
  hand,
  openBill,
  saveEdit,
  sayCell,
  sayLines,
  settle,
  shownFamilies,
  wrongMoneys,
  type Line,
  type Popup,
  type Said,
  type Screen,
} from './billUser'

// Checks that the screen, the request and the screen after the next reading agree, and that changing a unit and back
// changes nothing. A simulated user taps at random through the cells, editors, scanners and scales of all families.
// RUNS=200 runs more rounds.

/** Answers any request: with a bill, or with goods to pick or scan. */
const server = vi.hoisted(() => ({
  bill: {} as object,
  goods: {} as object,
  answers: {} as Record<string, unknown>,
  /** True: sends the figures of lines as strings. */
  writesTexts: false,
}))

// Confirms every question.
vi.mock('vant', async (original) => ({
  ...(await original<object>()),
  showDialog: () => Promise.resolve(),
}))
vi.mock('@/core/state/auth', () => ({ $qyAuth: () => true, $qySysAuth: () => true }))
// Some scans save at once. Here saving is left to the test.
vi.mock('@/bill-common/actions', async (original) => ({
  ...(await original<object>()),
  runSteps: () => Promise.resolve(),
}))
vi.mock('@/server/http', async (original) => {
  const written = (line: object) =>
    JSON.parse(JSON.stringify(line), (_field, value: unknown) =>
      server.writesTexts && typeof value === 'number' && value < businessDate ? String(value) : value,
    ) as object
  const goods = () => written(server.goods)
  const bill = () => {
    const { details = [], finishDetail = [], ...header } = server.bill as Partial<ReturnType<typeof billOf>>
    return { ...header, details: details.map(written), finishDetail: finishDetail.map(written) }
  }
  const answerOf = (key: string) => server.answers[key] ?? [key.endsWith('Bills') ? bill() : goods()]
  // Some requests expect a list, others a record with a list in it: this answer is usable as either.
  const answer = () =>
    new Proxy([goods()], {
      get: (list, key) => (key === 'then' || key in list ? Reflect.get(list, key) : answerOf(String(key))),
    })
  const request = () => Promise.resolve(answer())
  return {
    ...(await original<object>()),
    $qyHttp: { requestGet: request, requestPost: request, requestPut: request, requestDel: request },
  }
})

/**
 * Labels of figures that may change with each save. Only the server calculates costs, and prices of sales have other
 * decimals after a count, or at a new tax rate, than when they are read.
 */
const serversOwn: Partial<Record<string, RegExp>> = { salesOut: /成本|非税单价/, shopMoveOut: /成本/ }
/** Families where a new unit leaves the amount's number alone and recalculates the second amount. */
const renumbered = ['departmentReceive', 'otherOut', 'stockApply']

const [id, businessDate, chosen] = ['bill', 1700000000000, { id: 'c', name: 'chosen' }]
const header = { id, businessDate, billState: 0, shopDTO: chosen, inShopDTO: chosen, rdcDTO: chosen }

const house = { id: 'h', name: 'kitchen' }
/** Families that accept a unit in which the amount rounds to 0. */
const losesAmounts = ['carBill']

/** Finished goods come in a list of their own. */
const billOf = (details: object[]) => ({ ...header, details, finishDetail: details })

const units = [1, 12, 500].map((value) => ({ id: `u${value}`, name: `u${value}`, value }))
const taxes = [0, 0.005, 0.06, 0.13].map((tax) => ({ tax }))
const decimals = [
  [2, 2],
  [0, 2],
  [3, 2],
  [2, 3],
  [0, 0],
] as const

/** Returns a line with its figures under all field names that servers use. */
function lineOf(amount: number, price: number, rate: number): object {
  const round = (figure: number) => toFixedParseNumber(figure, store.sysPointSize)
  const [money, taxPrice] = [round(price * amount), round(price * (1 + rate))]
  const moneyWithTax = round(taxPrice * amount)
  const bags = (amount * 12) / 5
  const assistUnitAmount = store.systemParams.sysAssistAmountDecimal ? round(bags) : Math.ceil(bags)
  const [taxMoney, notFreightMoney] = [round(moneyWithTax - money), round(moneyWithTax / (1 + rate))]
  return {
    goodsDTO: { id: 'g', name: 'rice', code: '1', hasAssistUnit: true, assistUnitRatio: 5, countValue: 1 },
    unitDTO: units[1],
    ...{ goodsBusUnit: units[1], goodsCheckUnit: units[0], checkUnitAmount: amount },
    ...{ houseDTO: house, inHouseDTO: house, outHouseDTO: house, shopHouseDTO: house },
    ...{ giftFlag: false, canChangePriceFlag: true, canChangeTaxFlag: true },
    ...{ busUnitAmount: amount, busUnitInAmount: amount, busUnitOutAmount: amount, rawAmount: amount * 100 },
    ...{ factCount: amount, factMoney: money },
    pricePlanDTO: { price, taxes: rate, priceWithTax: taxPrice, unit: units[0] },
    ...{ price, taxPrice, consultPrice: price, consultTaxPrice: taxPrice, priceWithTax: taxPrice },
    ...{ tax: rate, taxes: rate, sendTaxes: rate, costTaxes: rate, consultTax: rate },
    ...{ finalTaxes: rate, inquiryTaxes: rate },
    ...{ money, moneyWithTax, taxMoney },
    ...{ costPrice: price, costTaxPrice: taxPrice },
    ...{ inMoney: money, inMoneyWithTax: moneyWithTax, taxInMoney: taxMoney },
    ...{ outMoney: money, outMoneyWithTax: moneyWithTax, taxOutMoney: taxMoney },
    ...{ sendMoney: money, sendMoneyWithTax: moneyWithTax, sendTaxMoney: taxMoney },
    ...{ noTaxCostMoney: money, costMoneyWithTax: moneyWithTax, costTaxMoney: taxMoney },
    ...{ consultMoney: money, consultMoneyWithTax: moneyWithTax, consultTaxMoney: taxMoney },
    ...{ assistUnit: 'bag', assistUnitAmount, inAssistAmount: 2, outAssistAmount: 2, noTaxPrice: price },
    additional: {
      ...{ assistUnit: 'bag', assistUnitAmount, assistUnitOutAmount: amount * 100 },
      ...{ notFreightMoney, notFreightMoneyWithTax: moneyWithTax },
      ...{ notFreightPrice: round(notFreightMoney / amount), notFreightTaxPrice: taxPrice },
    },
  }
}

/** Random numbers that repeat for the same seed, to reproduce a failure. */
function dice(seed: number) {
  let state = seed
  const next = () => (state = (state * 48271) % 2147483647) / 2147483647
  return {
    next,
    pick: <T>(list: readonly T[]): T => list[Math.floor(next() * list.length)] as T,
    figure: (most: number) => toFixedParseNumber(next() * most, store.sysPointSize) || 1,
  }
}

/** Returns what the cells and editors of all lines show, by line number and label. */
const sayAll = async (screen: Screen): Promise<Said> =>
  Object.fromEntries(
    (await sayLines(screen)).flatMap((said, place) =>
      Object.entries(said).map(([label, figure]) => [`${place + 1} ${label}`, figure]),
    ),
  )

const differences = (one: Said, other: Said) =>
  Object.keys(one)
    .filter((label) => String(one[label]) !== String(other[label]))
    .map((label) => `${label} ${one[label]} → ${other[label]}`)

/** Works at random on a bill with two lines of the same goods. Returns where figures disagree; `shown` collects all. */
async function play(name: string, seed: number, shown: Said[] = []): Promise<string | undefined> {
  const { next, pick, figure } = dice(seed)
  const isMerged = next() < 0.5
  const done: string[] = []
  /** The moneys that a popup showed when it handed its lines over, by line key. */
  const promised = new Map<string, Said>()

  const [price, rate] = [figure(100), pick(taxes).tax]
  let stored: object[] = ['1', '2'].map((id) => ({ ...lineOf(figure(50), price, rate), id }))
  server.bill = billOf(stored)
  server.answers = { units, taxes, shops: [house], houses: [house] }
  let screen = await openBill(name, { isMerged })

  /** Returns goods as a list or a scanned code gives them. */
  function offer(): Line {
    const unit = pick(units)
    const goodsDTO = {
      id: pick(['g', 'other']),
      hasAssistUnit: true,
      assistUnitRatio: 5,
      countValue: pick([1, 3, 12]),
    }
    const flat = { goodsId: goodsDTO.id, unitId: unit.id, unitName: unit.name, unitValue: unit.value }
    const goods = { ...lineOf(figure(9), figure(100), pick(taxes).tax), goodsDTO, unitDTO: unit, ...flat }
    server.goods = goods
    return { ...goods, uuid: '' }
  }

  async function type(
    line: Line,
    row: AmountRow<Line>,
    leave?: CellDefinition<Line>['leave'],
  ): Promise<void> {
    const value = figure(pick([3, 50, 2000]))
    done.push(`${row.label || row.field} ${value}`)
    const before = { ...line }
    const former = readField(line, row)
    const write = (figure: unknown) => {
      writeField(line, row, figure)
      markEdited(line)
      row.change?.(line)
    }
    write(value)
    await settle(async () => {
      try {
        await leave?.(line, row.field, before)
      } catch {
        // A refused amount blocks everything else until it is corrected.
        write(former ?? 0)
      }
    }, answer)
  }

  /** Uses a random row of a line's cell. While goods are counted, only the count can be typed. */
  async function touch(cell: CellDefinition<Line>, line: Line, isCount = false): Promise<void> {
    const row = pick(
      cell.rows.filter(
        (one): one is AmountRow<Line> =>
          'field' in one && (one.shown?.(line) ?? true) && (!isCount || Boolean(one.alwaysOn)),
      ),
    )
    const chance = next()
    if (isCount || chance < 0.4) {
      if (row && !row.locked?.(line)) await type(line, row, cell.leave)
    } else if (chance < 0.5 && cell.weigh) {
      const weight = figure(30)
      done.push(`weigh ${weight}`)
      await settle(
        () => cell.weigh?.(line),
        (popup) => popup?.answer(weight),
      )
    } else if (chance < 0.7) {
      markEdited(line)
      if (row && !isUnitFixed(row, line)) await settle(() => row.changeUnit?.(line), answer)
    } else {
      markEdited(line)
      await settle(() => cell.edit?.(line), answer)
    }
  }

  /** Answers a popup. If the answer is refused, the moneys that the popup showed don't count. */
  async function give(popup: Popup, value: unknown): Promise<void> {
    if (!(await hand(popup, value, answer))) promised.clear()
  }

  async function count(popup: Popup): Promise<void> {
    const { lines, count } = popup.props as { lines: Line[]; count: ScanCount<Line> }
    const line = pick(lines)
    if (next() < 0.3) await touch(count.cell, line, true)
    else {
      const scanned = { ...offer(), goodsDTO: line.goodsDTO }
      done.push(`count ${scanned.unitDTO?.id}`)
      await settle(() => {
        if (count.spread) return count.spread(lines, scanned, line)
        countOne(line, scanned)
        markEdited(line)
        return count.follow(line)
      }, answer)
    }
    const moneys = lines.map((one) => (Number(one.scanAmount) ? sayCell(count.cell, one) : {}))
    for (const one of lines) endCount(one, count)
    lines.forEach(({ uuid }, place) => promised.set(uuid, moneys[place] ?? {}))
    await give(popup, lines)
  }

  async function search(popup: Popup): Promise<void> {
    const { lines, cell, codes, search } = popup.props as {
      lines: Line[]
      cell: CellDefinition<Line>
      codes?: Codes<Line>
      search: Search<Line>
    }
    if (codes && next() < 0.6) {
      const { goodsDTO, unitDTO } = offer()
      done.push(`scan ${goodsDTO?.countValue} ${unitDTO?.id}`)
      await settle(() => codes.take('6901', Object.assign(search, { house })), answer)
    } else await touch(cell, pick(lines))
    for (const line of lines) promised.set(line.uuid, sayCell(cell, line))
    await give(popup, lines)
  }

  async function choosePlace(popup: Popup): Promise<void> {
    const { lines, options } = popup.props as { lines: Line[]; options: EditedHouses<Line> }
    const house = options.houseOf(lines[0] as Line) ?? {}
    offer()
    if (!options.fill) return give(popup, { house, lines })
    let filled = lines
    await settle(async () => (filled = (await options.fill?.(house, lines)) ?? lines), answer)
    return give(popup, { lines: filled })
  }

  async function photograph(popup: Popup): Promise<void> {
    const { lines, house, first, camera } = popup.props as {
      lines: Line[]
      house: House
      first: Line
      camera: CameraScan<Line>
    }
    const amount = figure(5)
    done.push(`camera ${amount} ${first.unitDTO?.id}`)
    await settle(
      () => camera.join(lines, house, first, { amount, amounts: [amount, 0, 0], replaces: next() < 0.5 }),
      answer,
    )
    await give(popup, lines)
  }

  async function pickGoods(popup: Popup): Promise<void> {
    const { picker, definition } = popup.props as {
      picker: ReturnType<typeof usePicker<Line>>
      definition: PickerDefinition<Line>
    }
    await picker.list.open()
    await settle(() => picker.activate(pick(picker.list.data)), answer)
    const row = picker.active.value
    if (row && definition.amount) {
      if (next() < 0.3) await settle(() => picker.changeUnit(), answer)
      const value = String(figure(50))
      done.push(`pick ${value} ${row.unitDTO?.id} of ${row.goodsDTO?.id}`)
      Object.assign(row, { [definition.amount]: value })
      definition.changeAmount?.(row)
    }
    await give(popup, undefined)
  }

  const edit = (popup: Popup) =>
    saveEdit(popup, async (line, rows) => {
      const open = rows.filter((one) => (one.shown?.(line) ?? true) && !one.disabled?.(line))
      const row = pick(
        open.filter((one) => (one.kind === 'show' ? /税率/.test(one.label) : /number|switch/.test(one.kind))),
      )
      if (row?.kind === 'show') await settle(() => row.tap?.(line), answer)
      if (row?.kind === 'number' || row?.kind === 'switch') {
        const value = row.kind === 'switch' ? !readField(line, row) : next() < 0.1 ? 0 : figure(100)
        done.push(`${row.label} ${value}`)
        writeField(line, row, value)
        row.change?.(line)
      }
    })

  const pages: Record<string, (popup: Popup) => Promise<void>> = {
    ...{ count, search, options: choosePlace, camera: photograph, picker: pickGoods, rows: edit },
    list: (popup) => give(popup, house),
    source: (popup) => give(popup, structuredClone(server.bill)),
    choice: (popup) => give(popup, (popup.props as { lines: Line[] }).lines),
  }

  /** Answers the open popup or action sheet. */
  function answer(popup?: Popup): unknown {
    if (popup) {
      const page = Object.keys(pages).find((prop) => prop in popup.props)
      return page ? pages[page]?.(popup) : popup.decline()
    }
    sheet.shown = false
    const choice = pick(sheet.actions)
    done.push(`choose ${choice.name}`)
    return sheet.answer(choice)
  }

  /** Changes the unit of the first line, and changes it back. */
  async function lookElsewhere(): Promise<void> {
    const line = screen.lines()[0] as Line
    const present = line.unitDTO
    const unitRow = screen.content.cell.rows.find(
      (row) => 'changeUnit' in row || ('tap' in row && row.label === ''),
    )
    for (const unit of [losesAmounts.includes(name) ? units[0] : pick(units), present]) {
      server.answers.units = [unit]
      if (unitRow && 'changeUnit' in unitRow) await settle(() => unitRow.changeUnit?.(line), answer)
      else if (unitRow && 'tap' in unitRow) await settle(() => unitRow.tap?.(line), answer)
    }
    server.answers.units = units
  }

  /** Returns the lines that the server has after a save. */
  function save(): object[] {
    const { bill } = screen
    type Sent = Line & { goodsUUid?: string }
    const { detailAdd, detailMdf } = JSON.parse(JSON.stringify(bill.payload())) as LineChanges<Sent>
    const sent = [...(detailAdd ?? []), ...(detailMdf ?? [])]
    return liveLines(bill.lines).map(({ uuid, id }) => ({
      ...(sent.find((line) => (line.uuid ?? line.goodsUUid) === uuid) ??
        stored.find((line) => (line as Line).id === id)),
      id: id ?? uuid,
    }))
  }

  const changes = (one: Said, other: Said) =>
    differences(one, other).filter((label) => !serversOwn[name]?.test(label))

  for (let step = 0; step < 8; step += 1) {
    promised.clear()
    offer()
    const icons = screen.content
      .icons()
      .filter(({ label, shown = true }) => shown && /扫码|搜索|添加|导入/.test(label))
    if (next() < 0.3 && icons.length) await settle(() => pick(icons).tap(), answer)
    else await touch(screen.content.cell, pick(screen.lines()))

    if (!screen.lines().length) break

    const { cell } = screen.content
    const taken = screen
      .lines()
      .flatMap((line) => changes(promised.get(line.uuid) ?? {}, sayCell(cell, line)))
      .filter((label) => /[价额]/.test(label))
    const before = await sayAll(screen)
    await lookElsewhere()
    const now = await sayAll(screen)
    shown.push(now)
    const back = changes(before, now).filter(
      (label) => !(renumbered.includes(name) && label.includes('assist')),
    )
    const saved = save()
    server.bill = billOf(saved)
    const again = await openBill(name, { isMerged })
    const read = changes(now, await sayAll(again))
    const wrong = screen.lines().flatMap((line) => wrongMoneys(name, line))
    if (wrong.length) return `${name} ${seed}: ${wrong.join(', ')} after ${done.join('; ')}`
    if (taken.length || back.length || read.length) {
      return `${name} ${seed}: taken over ${taken}, unit back ${back}, read again ${read}, after ${done.join('; ')}`
    }
    // Half of the rounds go on with the bill as read after the save.
    if (next() < 0.5) [screen, stored] = [again, saved]
  }
  return undefined
}

const allRuns = Array.from({ length: Number(process.env.RUNS ?? 5) }, (_, run) => run)

/** Runs `work` for all families, with other settings in each run. */
async function playAll(
  runs: readonly number[],
  work: (name: string, seed: number) => Promise<string | undefined>,
): Promise<string[]> {
  const faults: string[] = []
  vi.spyOn($qyNative, 'barcodeScan').mockResolvedValue('6901')
  await effectScope().run(async () => {
    for (const run of runs) {
      const [sysPointSize, sysMoneyPointSize] = decimals[run % decimals.length] ?? [2, 2]
      // The second unit is off, follows the amount, or determines it.
      const seconds = { sysOpenAssistUnitAmount: run % 3 > 0, sysAssistAmountRule: run % 3 === 1 ? 0 : 1 }
      store.SETSTATE({
        ...{ sysPointSize, sysMoneyPointSize },
        systemParams: { ...seconds, sysAssistAmountDecimal: run % 2, sysStockInChangeUnit: true },
      })
      for (const name of shownFamilies) {
        const fault = await work(name, (run + 1) * 7919)
        if (fault) faults.push(fault)
      }
    }
  })
  return faults
}

it('shows the same figures on the screen, in the request and after the next reading', async () => {
  expect(await playAll(allRuns, (name, seed) => play(name, seed))).toEqual([])
}, 600000)

it('shows the same figures where a server sends them as strings', async () => {
  const showAll = async (name: string, seed: number, writesTexts: boolean) => {
    const shown: Said[] = []
    server.writesTexts = writesTexts
    await play(name, seed, shown)
    return JSON.stringify(shown, (_label, value) => (typeof value === 'object' ? value : String(value)))
  }
  const someRuns = allRuns.filter((run) => run % 5 === 4)
  const faults = await playAll(someRuns, async (name, seed) => {
    const isSame = (await showAll(name, seed, false)) === (await showAll(name, seed, true))
    return isSame ? undefined : `${name} ${seed}`
  })
  server.writesTexts = false
  expect(faults).toEqual([])
}, 600000)

async function inEachFamily(work: (name: string) => Promise<void>): Promise<void> {
  await effectScope().run(async () => {
    for (const name of shownFamilies) await work(name)
  })
}

/** Opens a bill of a family with a single line. */
async function openLine(name: string, more: object): Promise<{ cell: CellDefinition<Line>; line: Line }> {
  server.bill = billOf([{ ...lineOf(3, 2, 0), id: '1', ...more }])
  const { content, lines } = await openBill(name)
  return { cell: content.cell, line: lines()[0] as Line }
}

/** Returns a line of 3 pieces for 10. Their price of 3.33 would give 9.99. */
const paidLine = () =>
  JSON.parse(JSON.stringify({ ...lineOf(3, 3.33, 0), id: '1' }).replaceAll(':9.99', ':10')) as object

it('keeps the moneys if the same amount is typed again', async () => {
  store.SETSTATE({ sysPointSize: 2, sysMoneyPointSize: 2, systemParams: {} })
  const changed: string[] = []
  await inEachFamily(async (name) => {
    server.bill = billOf([paidLine()])
    const screen = await openBill(name)
    const [line] = screen.lines()
    const before = await sayAll(screen)
    for (const row of screen.content.cell.rows) {
      if (!line || !('field' in row) || !amountFields.includes(row.field) || row.locked?.(line)) continue
      for (const typed of ['', 3]) {
        writeField(line, row, typed)
        row.change?.(line)
      }
    }
    const after = await sayAll(screen)
    changed.push(...differences(before, after).map((label) => `${name} ${label}`))
  })
  expect(changed).toEqual([])
})

const global = { components: { ...startTags, ...screenTags } }

/** Types another number into each field, and then the former one again. */
async function typeAway(drawn: VueWrapper, fields: string): Promise<void> {
  for (const input of drawn.findAll<HTMLInputElement>(fields)) {
    await input.trigger('focus')
    for (const typed of ['1', '', input.element.value]) await input.setValue(typed)
    await input.trigger('blur')
    await flushPromises()
  }
  drawn.unmount()
}

it('sends nothing if a cell has its former numbers again, also for merged lines', async () => {
  const second = { sysOpenAssistUnitAmount: true, sysAssistAmountRule: 0 }
  store.SETSTATE({ sysPointSize: 2, sysMoneyPointSize: 2, systemParams: second })
  const changed: string[] = []
  await inEachFamily(async (name) => {
    server.bill = billOf(['1', '2'].map((id) => ({ ...paidLine(), id })))
    const { bill, content, lines } = await openBill(name, { isMerged: true })
    if (content.cell.own) return
    const [line] = lines()
    const props = { line: line as Line, cell: content.cell }
    await typeAway(mount(LineCell<Line>, { props, global }), 'input')
    if ((bill.payload() as LineChanges<Line>).detailMdf) changed.push(name)
  })
  expect(changed).toEqual([])
})

it('keeps all figures if a line editor has its former numbers again', async () => {
  store.SETSTATE({ sysPointSize: 2, sysMoneyPointSize: 2, systemParams: {} })
  const changed: string[] = []
  await inEachFamily(async (name) => {
    server.bill = billOf([paidLine()])
    const { content, lines } = await openBill(name)
    await settle(
      () => content.cell.edit?.(lines()[0] as Line),
      async (popup) => {
        const { line, rows } = popup?.props as { line: Line; rows: Row<Line>[] }
        const [record, before] = [reactive(line), JSON.stringify(line)]
        const fields = '.number input:not(:disabled)'
        await typeAway(mount(RecordRows<Line>, { props: { record, rows }, global }), fields)
        if (JSON.stringify(line) !== before) changed.push(name)
        popup?.decline()
      },
    )
  })
  expect(changed).toEqual([])
})

it('changes typed figures only by rounding them', async () => {
  store.SETSTATE({ sysPointSize: 4, sysMoneyPointSize: 2, systemParams: {} })
  const digits = { amount: 4, money: 2, none: 0 }
  const changed: string[] = []
  await inEachFamily(async (name) => {
    const { cell, line } = await openLine(name, {})
    const type = (
      of: Line,
      row: AmountRow<Line> | Extract<Row<Line>, { kind: 'number' }>,
      places: number,
    ) => {
      const typed = toFixedParseNumber(2.6157, places)
      writeField(of, row, typed)
      row.change?.(of)
      const kept = [typed, toFixedParseNumber(typed, digits.money)]
      if (!kept.includes(readField(of, row) as number)) changed.push(`${name} ${row.label || row.field}`)
    }
    for (const row of cell.rows) {
      const isOpen = 'field' in row && (row.shown?.(line) ?? true) && !row.locked?.(line)
      if (isOpen) type(line, row, row.decimals?.() ?? digits.amount)
    }
    await settle(
      () => cell.edit?.(line),
      (popup) => {
        const { line: copy, rows } = popup?.props as { line: Line; rows: Row<Line>[] }
        for (const row of rows) {
          const isOpen = row.kind === 'number' && (row.shown?.(copy) ?? true) && !row.disabled?.(copy)
          if (isOpen) type(copy, row, digits[row.decimals ?? 'amount'])
        }
        popup?.decline()
      },
    )
  })
  expect(changed).toEqual([])
})

it('gives all figures back to goods that were a gift by mistake, and had another unit meanwhile', async () => {
  store.SETSTATE({ sysPointSize: 2, sysMoneyPointSize: 2, systemParams: { sysStockInChangeUnit: true } })
  const changed: string[] = []
  await inEachFamily(async (name) => {
    server.bill = billOf([paidLine()])
    server.answers = { units }
    const screen = await openBill(name)
    const before = await sayAll(screen)
    for (const [isGift, unit] of [
      [true, units[0]],
      [false, units[1]],
    ] as const) {
      await settle(
        () => screen.content.cell.edit?.(screen.lines()[0] as Line),
        (popup) =>
          popup &&
          saveEdit(popup, (line, rows) => {
            const row = rows.find(({ label }) => label === '赠送')
            if (row?.kind !== 'switch') return
            writeField(line, row, isGift)
            row.change?.(line)
          }),
      )
      const unitRow = screen.content.cell.rows.find((row) => 'changeUnit' in row)
      await settle(
        () => unitRow && 'changeUnit' in unitRow && unitRow.changeUnit?.(screen.lines()[0] as Line),
        () => {
          sheet.shown = false
          sheet.answer(unit ?? {})
        },
      )
    }
    changed.push(...differences(before, await sayAll(screen)).map((label) => `${name} ${label}`))
  })
  expect(changed).toEqual([])
})

it('returns the focus to the second amount if that was emptied, although the amount has become 0 with it', async () => {
  const second = { sysOpenAssistUnitAmount: true, sysAssistAmountMustFill: true, sysAssistAmountRule: 1 }
  store.SETSTATE({ sysPointSize: 2, systemParams: second })
  const wrong: string[] = []
  await inEachFamily(async (name) => {
    const { cell, line } = await openLine(name, {})
    const row = cell.rows.find((one) => 'field' in one && one.field === 'assistUnitAmount')
    if (!row || !('field' in row)) return
    const before = { ...line }
    writeField(line, row, 0)
    row.change?.(line)
    try {
      await cell.leave?.(line, row.field, before)
    } catch (refusal) {
      if (refusal instanceof WrongAmount && refusal.field !== row.field) wrong.push(name)
    }
  })
  expect(wrong).toEqual([])
})

it('lets only some families change the unit of weighed goods', async () => {
  store.SETSTATE({ sysPointSize: 2, systemParams: { sysStockInChangeUnit: true } })
  const open: string[] = []
  await inEachFamily(async (name) => {
    const { cell, line } = await openLine(name, { isWeightSign: true })
    const isOpen = cell.rows.some(
      (row) => 'field' in row && row.changeUnit && row.locked?.(line) && !isUnitFixed(row, line),
    )
    if (isOpen) open.push(name)
  })
  expect(open).toEqual(['salesOut', 'stockInBill', 'unifyOrder'])
})

it('does not mark a line as edited when a tap opens nothing', async () => {
  const nothing = { busUnitAmount: 0, busUnitInAmount: 0, busUnitOutAmount: 0, factCount: 0 }
  const counted: string[] = []
  await inEachFamily(async (name) => {
    const { cell, line } = await openLine(name, nothing)
    const units = cell.rows.map((row) => 'field' in row && !isUnitFixed(row, line) && row.changeUnit)
    for (const action of [cell.edit, ...units]) {
      if (!action) continue
      let [isEdit, isOpen] = [false, false]
      const tap = () => {
        const done = action(line)
        // The cell marks a line as edited unless the action fails at once.
        isEdit = true
        return done
      }
      await settle(tap, (popup) => {
        isOpen = true
        sheet.shown = false
        ;(popup ?? sheet).decline()
      })
      if (isEdit && !isOpen) counted.push(name)
    }
  })
  expect(counted).toEqual([])
})

it('shows the size of the goods once, whatever other figures a line has', async () => {
  const wrong: string[] = []
  await inEachFamily(async (name) => {
    for (const more of [{}, { goodsCheckUnit: null }]) {
      const { cell, line } = await openLine(name, { goodsDTO: { id: 'g', spec: '5kg/bag' }, ...more })
      if (cell.own) continue
      const texts = cell.rows
        .filter(({ shown }) => shown?.(line) ?? true)
        .map((row) => ('field' in row ? row.aside?.(line) : row.text(line)))
      if (texts.filter((text) => String(text).includes('5kg/bag')).length !== 1) wrong.push(name)
    }
  })
  expect(wrong).toEqual([])
})

it('locks the money of a gift', async () => {
  const paid: string[] = []
  await inEachFamily(async (name) => {
    const { cell, line } = await openLine(name, { giftFlag: true })
    const isOpen = cell.rows.some((row) => 'field' in row && /金额/.test(row.label) && !row.locked?.(line))
    if (isOpen) paid.push(name)
  })
  expect(paid).toEqual([])
})

it.each(['shopMoveIn', 'shopMoveOut'])('prices a gift of %s by its money', async (name) => {
  const moneys = { inMoney: 30, inMoneyWithTax: 33, sendMoney: 30, sendMoneyWithTax: 33 }
  const { line } = await openLine(name, { giftFlag: true, ...moneys })
  expect(line).toMatchObject({ price: 10, taxPrice: 11 })
})
