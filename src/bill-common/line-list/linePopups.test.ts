import { expect, it, vi } from 'vitest'
import { $qyToast, Stopped } from '@/ui/messages'
import { openPopups } from '@/ui/popups/popups'
import { editLine, editLineCopy, searchLines, weighLine } from './linePopups'

it.each([
  ['重量换算率', { goodsDTO: { name: '大米' }, unitDTO: { value: 25 } }],
  ['单位未设置换算率', { goodsDTO: { name: '大米', countValue: 1 }, unitDTO: {} }],
])('refuses to weigh goods without a conversion factor: %s', async (missing, fields) => {
  const told = vi.spyOn($qyToast, 'top').mockResolvedValue()
  await expect(weighLine({ uuid: 'a', ...fields })).rejects.toThrow(Stopped)
  expect(told).toHaveBeenCalledWith(expect.stringContaining(missing))
  expect(openPopups).toHaveLength(0)
})

it.each([true, false])(
  'edits a line over a line search only if that takes edits: read-only %s',
  (disabled) => {
    const line = { uuid: 'a' }
    void searchLines([line], { cell: { rows: [] }, disabled }).catch(() => {})
    for (const edit of [editLine, editLineCopy]) {
      void edit(line, []).catch(() => {})
      expect(openPopups.pop()?.props).toMatchObject({ disabled })
    }
    openPopups.length = 0
  },
)
