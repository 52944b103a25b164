import { expect, it } from 'vitest'
import { router } from '@/core/router'
import { runSteps } from './actions'

it('does nothing more on another screen than the one that the action began on', async () => {
  const done: string[] = []
  const go = () => void (router.currentRoute.value = { ...router.currentRoute.value })
  void runSteps({}, [() => done.push('saved'), go, () => done.push('deleted')])
  await new Promise((resolve) => setTimeout(resolve))
  expect(done).toEqual(['saved'])
})
