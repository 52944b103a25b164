import { beforeEach, expect, it, vi } from 'vitest'
import { store } from '@/core/state/store'
import { $qyHttp } from '@/server'
import { Stopped, showConfirm } from '@/ui/messages'
import { getManageModule } from './modules'
import { useShortcuts } from './useShortcuts'

vi.mock('@/ui/messages', async (original) => ({ ...(await original<object>()), showConfirm: vi.fn() }))

const codesOf = (modules: readonly { auth: string }[]) => modules.map(({ auth }) => auth)
const answer = (codes: string[]) => {
  const functionMapData = [Object.fromEntries(codes.map((code) => [code, null]))]
  vi.spyOn($qyHttp, 'requestGet').mockResolvedValue({ functionMapData })
}

beforeEach(() => store.SETSTATE({ netAddressX: 'server' }))

it('removes the first of twelve shortcuts for a new one, if the user agrees', async () => {
  const modules = getManageModule()
  const twelve = codesOf(modules.slice(1, 13))
  const [added] = modules
  if (!added) throw new Error('there are no modules')
  answer([...twelve].reverse())
  const home = useShortcuts()
  await home.getShortcuts()
  expect(codesOf(home.shortcutsList)).toEqual(twelve)

  vi.mocked(showConfirm).mockRejectedValueOnce(new Stopped())
  await expect(home.onAddManage(added)).rejects.toThrow(Stopped)
  expect(codesOf(home.shortcutsList)).toEqual(twelve)

  await home.onAddManage(added)
  expect(codesOf(home.shortcutsList)).toEqual([added.auth, ...twelve.slice(1)])
  expect(codesOf(home.orderTypeList)).toContain(twelve[0])
})

it('shows no shortcuts on a cloud server', async () => {
  store.SETSTATE({ netAddressX: 'vovad.example' })
  answer(['stockInBill4cld'])
  const home = useShortcuts()
  await home.getShortcuts()
  expect(home.shortcutsList).toEqual([])
  expect(home.orderTypeList).toHaveLength(getManageModule('cld').length)
})
