import { beforeEach, expect, it, vi } from 'vitest'
import { keepPasswordsIn } from './credentials'
import { store } from './store'

/** Simulates a restart: the store reads the storage again. */
const restart = () => store.$reset()

beforeEach(() => {
  localStorage.clear()
  restart()
})

const granted = (...codes: string[]) => codes.map((functionCode) => ({ functionCode }))

it('keeps stored fields over a restart, and no others', () => {
  store.SET_STATE_LOCAL({
    type: 'SET_STATE_LOCAL',
    netAddressX: 'a.test',
    sysPointSize: 3,
    firstStartFlag: true,
  })
  store.SET_STATE_LOCAL_JSON({
    taxes: [{ tax: 0.13, id: 1, name: '13%' }],
    systemParams: { sysShowCode: true },
  })
  store.SETSTATE({ netAddressX: 'typed.test', hasNewVersion: true, billListPostParams: { start: 0 } })
  store.SET_STYLUS_DYNAMIC({ fontSizeType: 'big' })
  store.SET_APP_SUBJECT({ appSubjectName: '云仓行' })
  expect(store.netAddressX).toBe('typed.test')
  expect(document.documentElement.dataset.fontSizeType).toBe('big')

  restart()
  expect(store.$state).toMatchObject({
    netAddressX: 'a.test',
    sysPointSize: 3,
    firstStartFlag: true,
    taxes: [{ tax: 0.13, id: 1, name: '13%' }],
    systemParams: { sysShowCode: true },
    hasNewVersion: false,
    billListPostParams: {},
    stylusDynamic: { fontSizeType: 'big' },
    appSubject: { appSubjectName: '' },
  })
  expect(localStorage.getItem('type')).toBeNull()
})

it('keeps the sign-in until the user signs out, and never stores the password with it', () => {
  const save = vi.fn()
  keepPasswordsIn({ read: async () => '', save })
  store.SET_LOGINER({ loginerId: 'U', loginerUuid: 'T', loginerPassword: 'secret', loginerUserName: 'store' })
  expect(save).toHaveBeenCalledWith('secret')
  expect(Object.values(localStorage).join()).not.toContain('secret')

  restart()
  expect(store.loginer).toMatchObject({ loginerId: 'U', loginerUuid: 'T', loginerUserName: 'store' })
  store.CLEAR_LOGINER()
  expect(save).toHaveBeenLastCalledWith('')
  for (const when of ['at once', 'after a restart']) {
    expect(new Set(Object.values(store.loginer)), when).toEqual(new Set(['']))
    restart()
  }
})

it("adds a bill's own functions to the user's, or replaces them", () => {
  const codes = () =>
    Object.entries(store.auth.billAuth).map(([bill, held]) => `${bill}: ${Object.keys(held).join(' ')}`)
  store.EXTEND_AUTH({ billAuth: { stockInBill4cld: granted('view', 'save'), breakBill: granted('add') } })
  store.EXTEND_AUTH({ billAuth: { stockInBill4cld: granted('copy') } })
  expect(codes().sort()).toEqual(['breakBill: add', 'stockInBill4cld: view save copy'])

  store.RESET_BILL_AUTH({ stockInBill4cld: granted('copy'), breakBill: granted('unknown') })
  restart()
  expect(codes().sort()).toEqual(['breakBill: add', 'stockInBill4cld: copy'])
})

it('takes only those cloud parameters that have a value', () => {
  store.SET_SYSTEM_PARAMS_CLD({ state: { peroidRemind: '3', centerCheck_enableItemPack: '1', other: 1 } })
  store.SET_SYSTEM_PARAMS_CLD({ state: { peroidRemind: null } })
  store.ADD_SYSTEM_PARAMS_CLD({ state: { more: 'x' } })
  expect(store.systemParamsCld).toMatchObject({ peroidRemind: '3', more: 'x' })
  expect(store.systemParamsCld).not.toHaveProperty('other')
  expect(localStorage.getItem('system-params-cld-more')).toBe('x')

  restart()
  expect(store.systemParamsCld).toMatchObject({ peroidRemind: 3, centerCheck_enableItemPack: '1' })
  expect(store.systemParamsCld).not.toHaveProperty('more')
})

it("freezes a report's first column until the user unfreezes it", () => {
  store.SET_REPORT_FROZEN_COL({ kc010: false })
  restart()
  expect(['kc010', 'kc011'].map(store.reportFrozenColGetter)).toEqual([false, true])
  expect(store.reportPlansGetter('kc010')).toEqual([])
})
