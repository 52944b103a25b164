import type { BillFamilyName } from '../pure/billFamilies'
import { router } from './router'

const presets = new Map<BillFamilyName, Record<string, unknown>>()

/**
 * Opens a family's list with preset filters, as the home screen's to-dos do. The address doesn't carry them;
 * the list reads them once, on entry.
 */
export async function openList(name: BillFamilyName, preset: Record<string, unknown> = {}): Promise<void> {
  presets.set(name, preset)
  await router.push({ name })
}

export function takeListPreset(name: BillFamilyName): Record<string, unknown> | undefined {
  const preset = presets.get(name)
  presets.delete(name)
  return preset
}
