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

// Plans name the goods that an organisation orders regularly. The server makes lines of them for a bill's date.

/** A line that the server has made of a plan, or a bill's line that takes it over. */
export interface PlanLine extends TickedLine {
  busUnitAmount?: number | string
  assistUnit?: string
  assistUnitAmount?: number | string | null
  /** The goods must be ordered: the line stays ticked unless its amount is 0. */
  must?: boolean
  /** The supplier from which the goods should come. */
  expectSupplierDTO?: Named
  /** The line was filled by an import, and can't be filled by another one. */
  importByPlan?: boolean
}

/** How a family's bill requests the lines of plans, and takes them over. */
export interface OrderPlans<Line> {
  shopId?: string
  businessDate?: number
  /** The type of bills that the plans belong to. */
  billType: number
  /** The path segment under which the server makes lines of plans, such as "stockApplyDetails". */
  resource: string
  /** Further fields of that request, such as a supplier. */
  body?: object
  houseOf: (line: Line) => House | null | undefined
  /** The lines' cell, which is read-only. */
  cell: CellDefinition<Line>
  /** Completes a line from the server, and may tick it. */
  prepareLine: (line: Line) => void
  /** Updates a line's other figures: when it arrives, while its amount is typed, and when it is taken over. */
  settle: (line: Line) => void
  /**
   * Goods have one line in each warehouse. They are listed once, even if several plans have them. An import fills
   * the line in the bill, even if it was removed, or filled by an import before.
   */
  oneLineEach?: boolean
  /** Returns whether an import can fill a line of its goods; by default, it can fill any. */
  takesImport?: (line: Line) => boolean
  /** The server expects second amounts as numbers; otherwise as texts with all their decimals. */
  numbersAssist?: boolean
  /** Finds the suppliers to which the goods can be limited. They are then ordered from the chosen one. */
  findSuppliers?: Lookup<Named>['find']
}

export const findPlans = (
  { shopId = '', billType }: Pick<OrderPlans<never>, 'shopId' | 'billType'>,
  keyWord: string | null = null,
): Promise<Named[]> =>
  callApi<{ orderGoodsPlans?: Named[] }>('j4common.getOrderPlans', shopId, {
    data: { m: 'getOrderPlans', keyWord, billType },
  }).then(({ orderGoodsPlans }) => orderGoodsPlans ?? [])

/** Keeps one line for goods that several plans have: the one that must be ordered, if there is one. */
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

/** Finds the lines of some plans, without goods that the bill already has. */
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

/** Returns whether the organisation's plans have anything for the bill. */
export const offersPlanLines = <Line extends PlanLine>(
  plans: OrderPlans<Line>,
  held: readonly Line[],
): Promise<boolean> =>
  findPlans(plans)
    .then((found) => (found.length ? findPlanLines(plans, found, held) : []))
    .then(({ length }) => length > 0)

/** Sets the second amount: it follows from the first one, or is left for the user to type. */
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

/** Returns the ticked lines, and refuses to go on without any. */
export function needTicked(lines: readonly PlanLine[]): PlanLine[] {
  const ticked = lines.filter(({ checked }) => checked)
  return ticked.length ? ticked : refuse('请选择常订品项，并填写订货数量', 'fail')
}

/**
 * Adds imported lines to a copy of the bill's lines. If their warehouse already has the goods, the import fills
 * that line, unless an earlier import has filled it. Lines of a new warehouse can be filled again.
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
  // A warehouse that has only removed lines keeps its place, too.
  return groupLines([...held, ...added], houseOf).flatMap((group) => group.lines)
}
