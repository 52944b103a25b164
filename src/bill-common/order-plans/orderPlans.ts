import { setDateTime } from '@/core/pure/dates'
import { divide, readNumber, toFixedZPX } from '@/core/pure/numbers'
import { deepCopy } from '@/core/pure/records'
import { store } from '@/core/state/store'
import { callApi, $qyHttp, userUrl } from '@/server'
import { inEdition } from '../editions'
import type { Named } from '../family'
import type { CellDefinition } from '../line-list/cell'
import type { TickedLine } from '../line-list/useTicks'
import { giveKeys, groupLines, isLive, liveLines, markEdited, type House } from '../lines'
import type { Lookup } from '@/ui/popups/lookUp'
import { refuse } from '../refuse'

// Plans name the goods that an organisation orders again and again. The server makes lines of them, by
// warehouse, for the date of a bill.

/** A line that the server has made of a plan, or one of the bill that takes it over. */
export interface PlanLine extends TickedLine {
  busUnitAmount?: number | string
  assistUnit?: string
  assistUnitAmount?: number | string | null
  /** The goods have to be ordered: only an amount of 0 takes their tick away. */
  must?: boolean
  /** Whom the goods are to come from. */
  expectSupplierDTO?: Named
  /** Filled by an import, and not to be filled by another one. */
  importByPlan?: boolean
}

/** What one family's bill asks the plans for, and makes of their lines. */
export interface OrderPlans<Line> {
  shopId?: string
  businessDate?: number
  /** The type of bills that the plans belong to. */
  billType: number
  /** The segment of the path under which the server makes lines of plans: "stockApplyDetails". */
  resource: string
  /** What the request for them holds besides, such as a supplier. */
  body?: object
  houseOf: (line: Line) => House | null | undefined
  /** Draws the lines; nothing can be edited in it. */
  cell: CellDefinition<Line>
  /** Completes a line as it arrives, and may tick it. */
  prepareLine: (line: Line) => void
  /** Carries the amount through a line: the one that it arrives with, what is typed, and what is taken over. */
  settle: (line: Line) => void
  /**
   * Goods have one line in each warehouse: those of several plans are listed once, and what the bill holds
   * already is filled, also by a second import or as the line that was removed.
   */
  oneLineEach?: boolean
  /** Whether an import can fill a line of its goods; any without it. */
  takesImport?: (line: Line) => boolean
  /** The server takes second amounts for numbers; without it, for texts with all their decimals. */
  numbersAssist?: boolean
  /** Where the goods of one supplier can be asked for. They are then expected from it. */
  findSuppliers?: Lookup<Named>['find']
}

export const findPlans = (
  { shopId = '', billType }: Pick<OrderPlans<never>, 'shopId' | 'billType'>,
  keyWord: string | null = null,
): Promise<Named[]> =>
  callApi<{ orderGoodsPlans?: Named[] }>('j4common.getOrderPlans', shopId, {
    data: { m: 'getOrderPlans', keyWord, billType },
  }).then(({ orderGoodsPlans }) => orderGoodsPlans ?? [])

/** Of goods that several plans have, the line stays that has to be ordered. */
function joinPlans<Line extends PlanLine>(
  lines: readonly Line[],
  houseOf: OrderPlans<Line>['houseOf'],
): Line[] {
  const kept = new Map<string, Line>()
  for (const line of lines) {
    const key = JSON.stringify([houseOf(line)?.id, line.goodsDTO?.id])
    if (!kept.get(key)?.must) kept.set(key, line)
  }
  return [...kept.values()]
}

/** The lines of some plans, without the goods that the bill has already. */
export const findPlanLines = <Line extends PlanLine>(
  { shopId, businessDate, resource, body, houseOf, oneLineEach }: OrderPlans<Line>,
  plans: readonly Named[],
  held: readonly Line[],
  supplier?: Named,
): Promise<Line[]> =>
  $qyHttp
    .requestPost<{ shopOrderBillDetails?: Line[] }>({
      url: userUrl(`/${resource}`, shopId),
      query: { m: 'getOftenOrderGoods' },
      reads: true,
      data: {
        shopId,
        workDate: setDateTime(businessDate, '时分'),
        delIds: liveLines(held)
          .map((line) => `${houseOf(line)?.id}${line.goodsDTO?.id}`)
          .join(','),
        oftenOrderIds: plans.map(({ id }) => id).join(','),
        ...body,
        ...(supplier && { supplier: supplier.id ?? null }),
      },
    })
    .then(({ shopOrderBillDetails }) => giveKeys(shopOrderBillDetails ?? []))
    .then((lines) => (oneLineEach ? joinPlans(lines, houseOf) : lines))

/** Whether the organisation's plans have anything for the bill. */
export const offersPlanLines = <Line extends PlanLine>(
  plans: OrderPlans<Line>,
  held: readonly Line[],
): Promise<boolean> =>
  findPlans(plans)
    .then((found) => (found.length ? findPlanLines(plans, found, held) : []))
    .then(({ length }) => length > 0)

/** The amount in the second unit follows from that in the first one, or has to be typed. */
export function fillAssistAmount(
  line: PlanLine,
  { numbersAssist }: Pick<OrderPlans<never>, 'numbersAssist'>,
): void {
  const { sysOpenAssistUnitAmount, sysAssistAmountRule, sysAssistAmountMustFill } = store.systemParams
  const { hasAssistUnit, assistUnit, assistUnitRatio } = line.goodsDTO ?? {}
  if (!sysOpenAssistUnitAmount || !hasAssistUnit) return
  const baseUnits = readNumber(line.busUnitAmount) * readNumber(line.unitDTO?.value)
  line.assistUnit = assistUnit
  const amount = toFixedZPX(divide(baseUnits, readNumber(assistUnitRatio)), store.sysPointSize)
  if (sysAssistAmountRule !== 0 && !inEdition('ED_IVY')) {
    line.assistUnitAmount = Number(Boolean(sysAssistAmountMustFill))
  } else line.assistUnitAmount = numbersAssist ? Number(amount) : amount
}

/** The ticked lines; without any there is nothing to import. */
export function needTicked(lines: readonly PlanLine[]): PlanLine[] {
  const ticked = lines.filter(({ checked }) => checked)
  return ticked.length ? ticked : refuse('请选择常订品项，并填写订货数量', 'fail')
}

/**
 * Puts imported lines into a copy of the bill's. One of goods that their warehouse has already fills that
 * line, unless an import has done so before. What is new to the bill can still be filled by the next one.
 */
export function joinPlanLines<Line extends PlanLine>(
  lines: readonly Line[],
  imported: readonly Line[],
  {
    houseOf,
    oneLineEach,
    takesImport = () => true,
  }: Pick<OrderPlans<Line>, 'houseOf' | 'oneLineEach' | 'takesImport'>,
): Line[] {
  const held = deepCopy([...lines])
  const added = imported.filter((line) => {
    const ofHouse = held.filter((other) => houseOf(other)?.id === houseOf(line)?.id)
    if (ofHouse.length) line.importByPlan = true
    const ofGoods = ofHouse.filter((other) => other.goodsDTO?.id === line.goodsDTO?.id && takesImport(other))
    const filled = oneLineEach
      ? (ofGoods.find(isLive) ?? ofGoods[0])
      : ofGoods.find((other) => isLive(other) && !other.importByPlan)
    if (!filled) return true
    const { id, uuid, changeType } = filled
    Object.assign(filled, line, { id, uuid, changeType: isLive(filled) ? changeType : 'edit' })
    markEdited(filled)
    return false
  })
  // Also a warehouse of which only removed lines are left keeps its place.
  return groupLines([...held, ...added], houseOf).flatMap((group) => group.lines)
}
