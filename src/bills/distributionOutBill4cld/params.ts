import { store } from '@/core/state/store'
import { chooseDateReset, chooseUnscanned } from '@/bill-common/cloud/auditChoices'
import { $qyApi } from '@/server'

/** Reads the parameters of the bill type. */
export async function readParams(): Promise<void> {
  const { baseDataVO } = await $qyApi<{ baseDataVO: { key: string; value: unknown }[] }>(
    'distributionOutBill4cld.getSystemParams',
  )
  const params = Object.fromEntries(baseDataVO.map(({ key, value }) => [key, value]))
  store.ADD_SYSTEM_PARAMS_CLD({
    state: {
      disOut_unScanItemFlag: params.unScanItemFlag,
      disOut_scanItemAddMethod: params.scanItemAddMethod,
    },
  })
}

/** Whether an audit sets the business date anew. None for the plain audit, which a rule that nobody knows is too. */
export async function chooseReset(): Promise<number | undefined> {
  const rule = Number(store.systemParamsCld.disOut_setDate4Check)
  return chooseDateReset(rule === 1 || rule === 2 ? rule : 0)
}

/** What an audit does with lines that nobody has scanned; "0" leaves it to the user. */
export const unscannedRule = (): string => String(store.systemParamsCld.disOut_unScanItemFlag ?? '0')

export const settleUnscanned = (): Promise<string> => chooseUnscanned(unscannedRule())
