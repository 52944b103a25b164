import { $qyToast, Stopped } from '@/ui/messages'

/** Says why something is not done, and ends the action. */
export function refuse(message: string, toast: 'top' | 'fail' = 'top'): never {
  void $qyToast[toast](message)
  throw new Stopped()
}
