import { expect, it } from 'vitest'
import { $qyAuthModule, holdsPermission } from './permissions'

const granted = (...codes: string[]) =>
  codes.map((functionCode) => ({ functionCode, functionName: `名${functionCode}` }))

it('keeps only the codes that the app knows for the bill type, in exactly that spelling', () => {
  const auth = $qyAuthModule.qyAuthInit({
    shopOrderBill: granted('view', 'save', 'launchRocket'),
    uniformDistributionRtnBill: granted('unReCheck'),
    unknownBill: granted('view'),
    shopDirectInBill: null,
  })
  expect(Object.keys(auth)).toEqual(['shopOrderBill'])
  const answers = Object.fromEntries(
    [
      'shopOrderBill',
      'shopOrderBill.view',
      'shopOrderBill.launchRocket',
      'shopOrderBill.',
      'unknownBill',
      '',
    ].map((code) => [code, holdsPermission(auth, code)]),
  )
  expect(answers).toEqual({
    shopOrderBill: true,
    'shopOrderBill.view': true,
    'shopOrderBill.launchRocket': false,
    'shopOrderBill.': false,
    unknownBill: false,
    '': false,
  })
})

it('separates switches from functions in the same list, and keeps the later of two entries', () => {
  const first = { functionCode: 'sysEnableApproval', id: '1' }
  const later = { functionCode: 'sysEnableApproval', id: '2' }
  const map = { breakBill: [...granted('save'), first, later] }
  expect($qyAuthModule.qySysAuthInit(map)).toEqual({ breakBill: { sysEnableApproval: later } })
  expect(Object.keys($qyAuthModule.qyAuthInit(map).breakBill ?? {})).toEqual(['save'])
})

it('permits a report that has no plans', () => {
  const auth = $qyAuthModule.qyReportFormAuthInit({ kc011: [], mdgl012: granted('p1'), kc010: null })
  expect(auth.kc011).toEqual({ plan: [], id: 'kc011', label: '进销存汇总表' })
  expect(auth.mdgl012?.plan).toMatchObject([{ id: 'p1', name: '名p1' }])
  expect(auth.kc010).toBeUndefined()
})
