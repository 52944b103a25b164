import { Stopped } from '@/ui/messages'

/** Ends an action because of a wrong number. `field` is the one that gets the focus. */
export class WrongAmount extends Stopped {
  constructor(readonly field: string) {
    super()
  }
}
