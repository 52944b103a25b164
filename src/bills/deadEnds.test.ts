import { expect, it, vi } from 'vitest'
import { isOffered, type ActionRow } from '@/bill-common/actions'
import type { J4Family } from '@/bill-common/j4/j4Family'
import { j4Actions } from '@/bill-common/j4/j4Actions'
import type { J4Header } from '@/bill-common/j4/j4Header'
import type { AnyBill } from '@/bill-common/useBillEditor'
import { familyOf, openBill, settle, shownFamilies, type Line, type Popup } from './billUser'

// Whatever a user can change, in whichever state a bill is, he must be able to save.

const server = vi.hoisted(() => ({ bill: {} as object }))
vi.mock('@/core/state/auth', () => ({ $qyAuth: () => true, $qySysAuth: () => true }))
vi.mock('@/server/http', async (original) => {
  const answer = new Proxy({}, { get: (_answer, key) => (key === 'then' ? undefined : [{ ...server.bill }]) })
  const request = () => Promise.resolve(answer)
  return {
    ...(await original<object>()),
    $qyHttp: { requestGet: request, requestPost: request, requestPut: request, requestDel: request },
  }
})

const files = import.meta.glob<{ actions?: unknown }>('./*/actions.ts', { eager: true })

function rowsOf(name: string): ActionRow<AnyBill>[] {
  const made = files[`./${name}/actions.ts`]?.actions
  if (!made)
    return [j4Actions(familyOf(name) as J4Family<J4Header, Line>).save] as object[] as ActionRow<AnyBill>[]
  const mode = Object.assign(() => ({ isMerged: () => false }), { mayAudit: true })
  return (typeof made === 'function' ? made(mode) : made) as ActionRow<AnyBill>[]
}

const combine = (fields: Record<string, readonly unknown[]>): object[] =>
  Object.entries(fields).reduce<object[]>(
    (all, [name, values]) => all.flatMap((one) => values.map((value) => ({ ...one, [name]: value }))),
    [{}],
  )

const cloudStates = combine({
  billStateFlag: ['1', '2', '3', '4'],
  weightState: ['0', '1', '2', '3'],
  sortingState: ['0', '1'],
  history: ['0', '1'],
})
const states = combine({
  billState: [0, 1],
  weightState: [0, 1, 2, 3],
  progress: ['-3', '-2', '-1', '0', '1'],
  viewState: ['0', '1'],
  autoType: [1, 10],
  stockType: [0, 2],
  ediInteractionFlag: ['0', '1'],
}).map((state) => ({ ...state, planState: (state as J4Header).billState }))

const place = { id: 'h', name: 'kitchen' }
const line = {
  id: 'l',
  goodsDTO: { id: 'g', name: 'rice' },
  busUnitAmount: 1,
  busUnitInAmount: 1,
  busUnitOutAmount: 1,
}

it.each(shownFamilies)(
  '%s',
  async (name) => {
    const isCloud = 'operations' in familyOf(name)
    const details = [{ ...line, houseDTO: place, inHouseDTO: place, outHouseDTO: place }]
    server.bill = { id: 'bill', details, finishDetail: details }
    const { bill, content, lines } = await openBill(name)
    bill.needsApproval = true
    const rows = rowsOf(name)

    /** Returns whether a tap opens a page in which something can be changed. */
    async function opens(tap: () => unknown): Promise<boolean> {
      let isOpen = false
      await settle(tap, (popup?: Popup) => {
        isOpen = !(popup?.props as { disabled?: boolean } | undefined)?.disabled
        popup?.decline()
      })
      return isOpen
    }

    for (const state of isCloud ? cloudStates : states) {
      Object.assign(bill.header, state)
      const search = content.icons().find(({ icon }) => icon === 'search')
      const open = {
        header: bill.isEditable('header'),
        lines: bill.isEditable(),
        editor: Boolean(content.cell.edit) && (await opens(() => content.cell.edit?.(lines()[0] as Line))),
        search: Boolean(search) && (await opens(() => search?.tap())),
      }
      const saves = rows.some((row) => /^保存/.test(row.text) && isOffered(bill as object as AnyBill, row))
      if (!saves)
        expect({ ...state, ...open }).toMatchObject({
          header: false,
          lines: false,
          editor: false,
          search: false,
        })
    }
  },
  30_000,
)
