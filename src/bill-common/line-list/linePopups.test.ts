import { expect, it, vi } from 'vitest'
import { $qyToast, Stopped } from '@/ui/messages'
import { openPopups } from '@/ui/popups/popups'
import { weighLine } from './linePopups'

it.each([
  ['重量换算率', { goodsDTO: { name: '大米' }, unitDTO: { value: 25 } }],
  ['单位未设置换算率', { goodsDTO: { name: '大米', countValue: 1 }, unitDTO: {} }],
])('refuses to weigh goods without a conversion factor: %s', async (missing, fields) => {
  const told = vi.spyOn($qyToast, 'top').mockResolvedValue()
  await expect(weighLine({ uuid: 'a', ...fields })).rejects.toThrow(Stopped)
  expect(told).toHaveBeenCalledWith(expect.stringContaining(missing))
  expect(openPopups).toHaveLength(0)
})
