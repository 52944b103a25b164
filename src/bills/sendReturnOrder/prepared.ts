import { newReturn } from '@/bill-common/j4/returns/newReturn'
import { returnOf, withOwnFurther, type ReturnedLine } from '@/bill-common/j4/returns/importReceipt'
import { giveKeys } from '@/bill-common/lines'
import { billFamilies } from '@/core/pure/billFamilies'
import { router } from '@/core/router'
import { store } from '@/core/state/store'
import type { Header, Line } from './record'

interface Prepared {
  header: Header
  lines: Line[]
}

/** A return started from a receipt, handed over to the create screen: its lines don't fit into a URL. */
let prepared: Prepared | undefined

/** Opens a new return with lines of a receipt. Going back from there leads to the list of returns. */
export async function openReturn(
  { id, businessTypeDTO, shopDTO, supplierDTO, accountDTO, difference }: Header,
  lines: readonly ReturnedLine[],
): Promise<void> {
  prepared = {
    header: {
      ...newReturn(),
      ...{ accountDTO, businessTypeDTO, difference, shopDTO, supplierDTO, fatherId: id },
      billDate: Date.now(),
      billEmp: store.loginer.loginerName,
    },
    lines: giveKeys(lines.map((line, num) => ({ ...returnOf(withOwnFurther(line)), num }))),
  }
  const { list, create } = billFamilies.sendReturnOrder
  await router.replace({ name: list })
  await router.push({ name: create })
}

export function takePrepared(): Prepared | undefined {
  const taken = prepared
  prepared = undefined
  return taken
}
