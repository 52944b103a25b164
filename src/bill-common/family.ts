import type { BillFamily } from '@/core/pure/billFamilies'
import type { ErrorRecord } from '@/core/pure/envelope'
import type { BillType } from '@/core/pure/permissionTables'
import type { RequestFlags } from '@/server'
import type { FindListed } from './findMade'
import { byPairs, type BillLine, type House } from './lines'
import type { MergeRules } from './versions/mergeLine'
import { refuse } from './refuse'
import { rightsOf, type Rights } from './rightsOf'

/** What a bill names, such as its supplier; without fields while none is chosen. */
export interface Named {
  id?: string
  name?: string
}

/** A bill as the server sends it: the header with the lines in it. */
export type SentBill<Header, Line> = Header & { details?: Line[] | null }

/** How a bill is read on the way to something else. */
export type ReadFlags = Pick<RequestFlags, 'autoErrorMsg' | 'loading' | 'reads' | 'signal'>

/** The bill of an answer: a deleted one may be answered as none. */
export function billIn<Bill>(
  bills: readonly Bill[] | null | undefined,
  { autoErrorMsg = true }: ReadFlags = {},
): Bill {
  const message = '单据不存在或已被删除'
  if (!bills?.[0] && !autoErrorMsg) throw { message } satisfies ErrorRecord
  return bills?.[0] ?? refuse(message, 'fail')
}

/** What rules of their own can close: the lines, the header, and line editor, line search and scanning. */
export type BillPart = 'lines' | 'header' | 'editor'

/** The locks of a family whose parts differ, side by side, for its `isEditable`. */
export const openUnless =
  <Header extends object>(locks: Record<BillPart, (header: Header) => boolean>) =>
  (header: Header, part: BillPart = 'lines'): boolean =>
    !locks[part](header)

/**
 * What is true of a family on all its screens. Names are written out, never built from one another:
 * they differ without a rule.
 */
export interface FamilyDefinition<Header extends object, Line extends BillLine>
  extends BillFamily, MergeRules<Line> {
  /** The bill type in the user's rights. */
  rights: BillType
  read(id: string, flags?: ReadFlags): Promise<SentBill<Header, Line>>
  /** Whether the header's state and the user's rights allow changes; `openUnless` tells the parts apart. */
  isEditable(header: Header, part?: BillPart): boolean
  /** For bills that can need an approval: whether this server's approval is switched on. */
  approval?: { isOn(): boolean }
  /** The warehouse, or pair of them, that groups the lines; a flat bill has none. */
  houseOf?(line: Line): House | null | undefined
  /** Completes a line as it arrives. */
  prepareLine?(line: Line, header: Header): void
  /** Completes the lines before they are sent. */
  completeLines?(lines: readonly Line[], header: Header): void
  /** What tells new lines apart when an answer was lost: goods, unit, warehouse and batch, without it. */
  lineKey?(line: Line): string
  /** Where a bill is looked for that was made, but whose answer was lost; without it the user is asked. */
  findListed?: FindListed
  /** What the server calls the client's own key of a line: "uuid" without it. */
  lineKeyName?: 'goodsUUid'
  /**
   * Lists in the header that every save sends whole. A reading that brings none leaves those that are there:
   * an empty list in the next save would wipe them out.
   */
  keptLists?: readonly string[]
  /** The date that is given to `findListed`; "businessDate" without it. */
  dateField?: string
  /** What a request holds of the bill beside its header and its lines. */
  sentFields?(header: Header, lines: readonly Line[]): object
}

export interface Family<Header extends object, Line extends BillLine, Type extends BillType = BillType>
  extends FamilyDefinition<Header, Line>, Rights<Type> {}

export const defineFamily = <Header extends object, Line extends BillLine>(
  definition: FamilyDefinition<Header, Line>,
): Family<Header, Line> => ({
  ...definition,
  read: (id, flags) =>
    definition.read(id, flags).then((bill) => {
      const { houseOf } = definition
      return houseOf && bill.details ? { ...bill, details: byPairs(bill.details, houseOf) } : bill
    }),
  ...rightsOf(definition.rights),
})

/** Any family, for what needs only its names and rights. */
export type AnyFamily = BillFamily & Pick<Family<object, BillLine>, 'can'>
