import type { BillFamilyName } from '../pure/billFamilies'
import { router } from './router'

const presets = new Map<BillFamilyName, Record<string, unknown>>()

/**
 * Opens a family's list with a filter that is in no path, as the home screen's to-dos do. The list
 * takes it once, when it is entered.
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
