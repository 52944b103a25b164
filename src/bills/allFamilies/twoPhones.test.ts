import { beforeEach, expect, it, vi } from 'vitest'
import { isRecord } from '@/core/pure/records'
import { markEdited } from '@/bill-common/lines'
import { savePhotos } from '@/bill-common/photos/linePhotos'
import { sheet } from '@/ui/popups/choices'
import { readField, writeField } from '@/ui/rows/fieldPlace'
import type { Row } from '@/ui/rows/rows'
import { createWorld } from '../../../practice-server/world'
import { familyOf, openBill, settle, shownFamilies, type Line, type Screen } from './billUser'
import { findBills, practice, type AnyFamily } from './practicePhone'

// Two people have opened the same bill of each family.

vi.mock('axios', () => import('./practiceAxios'))
vi.mock('vant', async (original) => ({
  ...(await original<object>()),
  showDialog: () => Promise.resolve(),
}))
vi.mock('@/core/state/auth', () => ({ $qyAuth: () => true, $qySysAuth: () => true }))

beforeEach(() => {
  practice.world = createWorld()
})

/** Opens the family's first open bill with lines on two phones. */
async function openTwice(name: string): Promise<[Screen, Screen] | undefined> {
  for (const { id, details } of await findBills(familyOf(name) as AnyFamily)) {
    const [one, other] = [await openBill(name, { id }), await openBill(name, { id })]
    if (details.length && one.bill.isEditable()) return [one, other]
  }
}

const save = ({ bill }: Screen) =>
  bill.send((content) => Promise.resolve((bill.family as AnyFamily).requests.save?.(bill.id, content)), {})

const rowsOf = ({ content }: Screen) => content.tabs.flatMap(({ rows }) => rows)

/** Chooses something else in a row of the header, agrees to each question, and fills in what that has emptied. */
async function change({ bill }: Screen, row: Row<object>): Promise<void> {
  const { header } = bill
  const other = { id: 'other', name: 'other', refItemFlag: '1' }
  if (row.kind === 'switch') {
    const [off, on] = row.values ?? [false, true]
    writeField(header, row, readField(header, row) === on ? off : on)
    await row.change?.(header)
  } else if (row.kind === 'show' && !/Date|^$/.test(row.field ?? '')) {
    await settle(
      () => row.tap?.(header),
      (popup) => {
        if (popup) return popup.answer(other)
        sheet.shown = false
        sheet.answer(sheet.actions.find(({ id }) => id !== sheet.currentId) ?? {})
      },
    )
  }
  for (const [field, value] of Object.entries(header)) {
    if (isRecord(value) && !value.id) Object.assign(header, { [field]: other })
  }
}

it.each(shownFamilies)(
  'adds no goods after a colleague has changed the header and cleared the lines (%s)',
  async (name) => {
    const phones = await openTwice(name)
    for (const { label } of phones ? rowsOf(phones[0]) : []) {
      practice.world = createWorld()
      const [mine, theirs] = (await openTwice(name)) as [Screen, Screen]
      const row = rowsOf(theirs).find((one) => one.label === label)
      if (row) await change(theirs, row)
      if (theirs.bill.hasLines()) continue
      await save(theirs)
      mine.bill.lines.push({ ...(mine.lines()[0] as Line), id: undefined, uuid: 'new', changeType: 'add' })
      await expect(save(mine), label).rejects.toBeDefined()
      expect(mine.lines(), label).toEqual([])
    }
  },
  30_000,
)

it.each(shownFamilies)('keeps the photos that both take of the same goods (%s)', async (name) => {
  const phones = (await openTwice(name)) ?? []
  for (const phone of phones) {
    const line = phone.lines()[0] as Line
    const copy = { ...line, images: [{ imagUrl: 'data:new', type: 'add' as const }] }
    await savePhotos(line, copy)
    markEdited(Object.assign(line, copy))
  }
  // The first phone doesn't have the second one's photo.
  const [first] = phones
  if (!first) return
  Object.assign(first.lines()[0] ?? {}, { memo: 'wet' })
  await save(first)
  const stored = (await findBills(familyOf(name) as AnyFamily)).find(({ id }) => id === first.bill.id)
  expect(stored?.details[0]).toMatchObject({ memo: 'wet', images: [{}, {}] })
})
