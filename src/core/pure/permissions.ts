import { billFunctions, billSwitches } from './permissionTables'
import { reportCatalogue } from './reportCatalogue'

/** A function that the server grants, with any further fields that it sends. */
export interface FunctionEntry {
  functionCode?: string
  functionName?: string
  [field: string]: unknown
}

/** The server's grants for a user, by bill type or report id. */
export type PermissionMap = Record<string, FunctionEntry[] | null | undefined>

/** Bill type → function code → the server's entry. */
export type BillAuth = Record<string, Record<string, FunctionEntry>>

export interface ReportPlan extends FunctionEntry {
  id?: string
  name?: string
}

export type ReportFormAuth = Record<string, { plan: ReportPlan[]; id: string; label: string }>

function keepKnown(table: ReadonlyMap<string, ReadonlySet<string>>, permissions: PermissionMap): BillAuth {
  const result: BillAuth = {}
  for (const [bill, known] of table) {
    for (const entry of permissions[bill] ?? []) {
      const code = entry.functionCode
      if (code !== undefined && known.has(code)) result[bill] = { ...result[bill], [code]: entry }
    }
  }
  return result
}

/** Reduces the server's permissions to the codes that the app knows. */
export const $qyAuthModule = {
  qyAuthInit: (permissions: PermissionMap): BillAuth => keepKnown(billFunctions, permissions),

  qySysAuthInit: (permissions: PermissionMap): BillAuth => keepKnown(billSwitches, permissions),

  /** Gives the server's own report entries an `id` and a `name`. A report without plans is permitted too. */
  qyReportFormAuthInit(permissions: PermissionMap): ReportFormAuth {
    const result: ReportFormAuth = {}
    for (const { auth: id, label, authLabel = label } of reportCatalogue) {
      const entries = permissions[id]
      if (!entries) continue
      const plan = entries.map((entry) =>
        Object.assign(entry, { id: entry.functionCode, name: entry.functionName }),
      )
      result[id] = { plan, id, label: authLabel }
    }
    return result
  },
}

/** Whether the user holds a code such as "shopOrderBill.save", or any permission of a bill type. */
export function holdsPermission(permissions: BillAuth, code: string): boolean {
  const [bill = '', functionCode] = code.split('.')
  const functions = permissions[bill]
  if (functionCode === undefined) return functions !== undefined
  return functions?.[functionCode] !== undefined
}
