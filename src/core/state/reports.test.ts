import { expect, test, vi } from 'vitest'

test('renames a report for one server without changing the catalogue', async () => {
  vi.stubEnv('VITE_LARCH_ADDRESS', '^larch\\.')
  const { store } = await import('./store')
  const { getreportFormModule, getReportFormConfig } = await import('./reports')
  const labelAt = (netAddressX: string) => {
    store.SETSTATE({ netAddressX })
    return getReportFormConfig('dp090')?.label
  }

  expect(labelAt('larch.example.com')).toBe('采购中心库存价格查询表')
  for (const report of getreportFormModule()) report.visible = true
  expect(labelAt('scm.example.com')).toBe('中心库存价格查询表')
  expect(getreportFormModule()).toHaveLength(10)
  expect(getReportFormConfig('kc010')).toMatchObject({ visible: false, responseKey: 'mbStoreReportData' })
  expect(getReportFormConfig('nothing')).toBeUndefined()
})
