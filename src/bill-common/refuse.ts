import { $qyToast, Stopped } from '@/ui/messages'

/** Shows why an action is refused, and ends it. */
export function refuse(message: string, toast: 'top' | 'fail' = 'top'): never {
  void $qyToast[toast](message)
  throw new Stopped()
}
