import { expect, it, vi } from 'vitest'
import { $qyHttp } from '@/server'
import { Stopped } from '@/ui/messages'
import { sheet } from '@/ui/popups/choices'
import { chooseTax } from './taxes'

it('changes nothing if the current rate is chosen', async () => {
  vi.spyOn($qyHttp, 'requestGet').mockResolvedValue({ taxes: [{ tax: 0.005 }, { tax: 0.13 }] })
  const choose = async (name: string) => {
    sheet.shown = false
    const chosen = chooseTax(0.13)
    await vi.waitFor(() => expect(sheet.shown).toBe(true))
    const choice = sheet.actions.find((rate) => rate.name === name)
    if (choice) sheet.answer(choice)
    return chosen
  }
  expect(await choose('0.5%')).toBe(0.005)
  await expect(choose('13%')).rejects.toThrow(Stopped)
})
