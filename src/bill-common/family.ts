import type { BillFamily } from '@/core/pure/billFamilies'
import type { ErrorRecord } from '@/core/pure/envelope'
import type { BillType } from '@/core/pure/permissionTables'
import { handleApiError, type RequestFlags } from '@/server'
import type { FindListed } from './findMade'
import { byPairs, type BillLine, type House } from './lines'
import type { MergeRules } from './versions/mergeLine'
import { rightsOf, type Rights } from './rightsOf'

/** An entry that a bill refers to, such as its supplier; {} while none is chosen. */
export interface Named {
  id?: string
  name?: string
}

/** A bill as the server sends it: the header, with the lines as `details`. */
export type SentBill<Header, Line> = Header & { details?: Line[] | null }

/** Request flags for reading a bill. */
export type ReadFlags = Pick<RequestFlags, 'autoErrorMsg' | 'loading' | 'reads' | 'signal'>

/**
 * Returns the first bill of an answer. Some servers answer a deleted bill with an empty list: that fails like the
 * refusal that others send.
 */
export async function billIn<Bill>(
  bills: readonly Bill[] | null | undefined,
  { autoErrorMsg = true }: ReadFlags = {},
): Promise<Bill> {
  if (bills?.[0]) return bills[0]
  const refusal: ErrorRecord = { message: '单据不存在或已被删除' }
  if (autoErrorMsg) await handleApiError(refusal)
  throw refusal
}

/**
 * The parts of a bill that can be closed by different rules. "editor" stands for line editor, line search and
 * scanning.
 */
export type BillPart = 'lines' | 'header' | 'editor'

/** The definition of a family, for all of its screens. Names are written out, since they follow no rule. */
export interface FamilyDefinition<Header extends object, Line extends BillLine>
  extends BillFamily, MergeRules<Line> {
  /** The bill type in the user's rights. */
  rights: BillType
  read(id: string, flags?: ReadFlags): Promise<SentBill<Header, Line>>
  /**
   * Whether the server takes changes of a stored bill in its present state. "保存" is offered only then, and no part
   * of the bill is open otherwise: nothing can be changed that can't be saved.
   */
  isStorable?(header: Header): boolean
  /** Whether a part of a stored bill is open, where the family has further locks than `isStorable`. */
  isEditable?(header: Header, part: BillPart): boolean
  /** For bills that may need an approval: whether approvals are switched on. */
  approval?: { isOn(): boolean }
  /** The warehouse, or pair of warehouses, by which lines are grouped. Without it the bill is one list. */
  houseOf?(line: Line): House | null | undefined
  /** Completes a line that was read. */
  prepareLine?(line: Line, header: Header): void
  /** Completes the lines before they are sent. */
  completeLines?(lines: readonly Line[], header: Header): void
  /** Identifies the goods of a new line after a lost answer; by default goods, unit, warehouse and batch. */
  lineKey?(line: Line): string
  /**
   * Reads a page of the list in which a new bill is looked for after a lost answer. Without it the user is
   * asked.
   */
  findListed?: FindListed
  /** The server's name for a line's `uuid`, if it has another one. */
  lineKeyName?: 'goodsUUid'
  /**
   * Header lists that each save sends whole. If an answer lacks them, the lists on the screen stay: an empty
   * list in the next save would delete them.
   */
  keptLists?: readonly string[]
  /** The header field with the date by which `findListed` looks; "businessDate" by default. */
  dateField?: string
  /** Further fields of each request that sends the content. */
  sentFields?(header: Header, lines: readonly Line[]): object
}

export interface Family<Header extends object, Line extends BillLine, Type extends BillType = BillType>
  extends FamilyDefinition<Header, Line>, Rights<Type> {
  /** True for new bills, too. */
  isStorable(header: Header): boolean
  /** Whether the bill's state lets a part be changed, by users with the right to do so. */
  isPartOpen(header: Header, part: BillPart): boolean
  /**
   * Whether the user can change a part of the bill. A new bill is open to everyone who may add one, even without the
   * right to save stored bills.
   */
  isEditable(header: Header, part?: BillPart): boolean
}

export const defineFamily = <Header extends object, Line extends BillLine>(
  definition: FamilyDefinition<Header, Line>,
): Family<Header, Line> => {
  const { can, isOn } = rightsOf(definition.rights)
  const isNew = ({ id }: { id?: string }) => !id
  const isStorable = (header: Header) => isNew(header) || (definition.isStorable?.(header) ?? true)
  const isPartOpen = (header: Header, part: BillPart) =>
    isNew(header) || (isStorable(header) && (definition.isEditable?.(header, part) ?? true))
  return {
    ...definition,
    isStorable,
    isPartOpen,
    isEditable: (header, part = 'lines') => isNew(header) || (can('save') && isPartOpen(header, part)),
    read: (id, flags) =>
      definition.read(id, flags).then((bill) => {
        const { houseOf } = definition
        return houseOf && bill.details ? { ...bill, details: byPairs(bill.details, houseOf) } : bill
      }),
    can,
    isOn,
  }
}

/** Any family, for code that needs only its names and rights. */
export type AnyFamily = BillFamily & Pick<Family<object, BillLine>, 'can'>
