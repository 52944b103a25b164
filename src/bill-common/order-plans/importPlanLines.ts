import { openPopup } from '@/ui/popups/popups'
import { joinPlanLines, type OrderPlans, type PlanLine } from './orderPlans'
import PlanPage from './PlanPage.vue'

/** Lets the user order goods of plans, and returns the bill's lines with them. */
export async function importPlanLines<Line extends PlanLine>(
  lines: readonly Line[],
  plans: OrderPlans<Line>,
): Promise<Line[]> {
  const imported: PlanLine[] = await openPopup(PlanPage, {
    held: [...lines],
    plans: plans as object as OrderPlans<PlanLine>,
  })
  return joinPlanLines(lines, imported as Line[], plans)
}
