import { Declined, showAlert } from '@/ui/messages'

/** Says why a line has to stay in its bill, if it does. */
export type StayRule<Line> = (line: Line) => string | false | undefined

/** Fails when one of the lines has to stay, and says why. */
export async function checkRemoval<Line>(lines: readonly Line[], stays?: StayRule<Line>): Promise<void> {
  const message = lines.map((line) => stays?.(line)).find(Boolean)
  if (!message) return
  await showAlert({ message })
  throw new Declined()
}
