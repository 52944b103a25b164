import { billFunctions, billSwitches } from '../src/core/pure/permissionTables'
import { reportCatalogue } from '../src/core/pure/reportCatalogue'
import { fewRights, type Account } from './data/people'
import type { World } from './world'

const entry = (billName: string, functionCode: string, functionName = functionCode) => ({
  id: null,
  updateIndicator: 'Append',
  billName,
  functionName,
  functionCode,
})

/** Every report has two plans. Plan codes have 32 hexadecimal digits. */
function plansOf(report: string) {
  const digits = Buffer.from(report).toString('hex').padEnd(31, '0')
  return [entry(report, `${digits}1`, '全部列'), entry(report, `${digits}2`, '常用列')]
}

export const holds = (world: World, account: Account, right: string): boolean =>
  world.rights[right] ?? (account.allRights || fewRights.includes(right))

/** Returns the account's permissions: functions and switches by bill type, and report plans. */
export function permissionMapOf(world: World, account: Account): Record<string, unknown[]> {
  const isHeld = (right: string) => holds(world, account, right)
  // Switches are off unless a test or a developer turns them on.
  const isOn = (right: string) => world.rights[right] ?? false
  const map: Record<string, unknown[]> = {}
  for (const [table, isGiven] of [
    [billFunctions, isHeld],
    [billSwitches, isOn],
  ] as const) {
    for (const [bill, codes] of table) {
      const held = [...codes].filter((code) => isGiven(`${bill}.${code}`)).map((code) => entry(bill, code))
      map[bill] = [...(map[bill] ?? []), ...held]
    }
  }
  for (const { auth } of reportCatalogue) {
    if (isHeld(auth)) map[auth] = plansOf(auth)
  }
  return map
}
