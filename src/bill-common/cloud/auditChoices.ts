import { chooseOne } from '../popups/choices'

// What the server's parameters leave to the user when a bill is audited, or several at once.

const reset = { id: 1, name: '审核并重置业务日期' }
const keep = { id: 0, name: '审核但不重置业务日期' }

/**
 * Whether the audit sets the business date anew (1) or keeps it (0). Under the rule 0 there is no such
 * choice, and the audit is the plain one; 1 offers both, and 2 only the new date.
 */
export async function chooseDateReset(rule: unknown): Promise<number | undefined> {
  if (Number(rule) === 0) return undefined
  const offered = { 1: [reset, keep], 2: [reset] }[Number(rule)] ?? []
  return (await chooseOne(offered)).id
}

/**
 * What becomes of the lines that nobody has scanned: "1" keeps their amounts, "2" makes them 0. The user
 * decides under the rule "0", unless there are none; otherwise the rule itself goes along with the audit.
 */
export async function chooseUnscanned(rule: string, hasUnscanned = true): Promise<string> {
  if (rule !== '0' || !hasUnscanned) return rule
  const { id } = await chooseOne([
    { id: '1', name: '数量不变', subname: '未扫码品项数量不变' },
    { id: '2', name: '数量为0', subname: '未扫码品项数量为0' },
  ])
  return id
}
