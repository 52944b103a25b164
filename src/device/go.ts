import type { RouteLocationAsRelativeGeneric, RouteLocationAsPathGeneric } from 'vue-router'
import { router } from '@/core/router'
import { openInBrowser } from './native/files'

/** A location, a path, "BACK", or an external address, which opens in the system's browser. */
export type Target = string | RouteLocationAsPathGeneric | RouteLocationAsRelativeGeneric

export function $qyGo(target: Target): void {
  if (target === 'BACK') router.back()
  else if (typeof target === 'string' && target.includes('http')) openInBrowser(target, '_system')
  else void router.push(target)
}
