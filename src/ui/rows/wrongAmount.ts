import { Stopped } from '@/ui/messages'

/** Thrown when the focus leaves a figure, with the field of the one that must be corrected. */
export class WrongAmount extends Stopped {
  constructor(readonly field: string) {
    super()
  }
}
