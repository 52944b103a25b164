import { chooseOne } from '@/ui/popups/choices'

// Choices in an audit that the server's parameters may leave to the user.

const reset = { id: 1, name: '审核并重置业务日期' }
const keep = { id: 0, name: '审核但不重置业务日期' }

/**
 * Returns whether the audit sets a new business date (1) or keeps it (0). Under rule 1 the user chooses, and rule
 * 2 offers only the new date. Under rule 0 the audit has no such field.
 */
export async function chooseDateReset(rule: unknown): Promise<number | undefined> {
  if (Number(rule) === 0) return undefined
  const offered = { 1: [reset, keep], 2: [reset] }[Number(rule)] ?? []
  return (await chooseOne(offered)).id
}

/**
 * Returns what the audit does with lines that were not scanned: "1" keeps their amounts, "2" sets them to 0.
 * Under the rule "0" the user chooses, if there are such lines; any other rule is returned as it is.
 */
export async function chooseUnscanned(rule: string, hasUnscanned = true): Promise<string> {
  if (rule !== '0' || !hasUnscanned) return rule
  const { id } = await chooseOne([
    { id: '1', name: '数量不变', subname: '未扫码品项数量不变' },
    { id: '2', name: '数量为0', subname: '未扫码品项数量为0' },
  ])
  return id
}
