import type { Named } from '../family'
import { openPopup } from '@/ui/popups/popups'
import EvaluationPage from './EvaluationPage.vue'

/** The bill whose delivery is scored, or what several bills have in common. */
export interface EvaluatedBill {
  id?: string
  /** Several bills: their ids, joined by commas. */
  ids?: string
  sysbillCode?: string
  shopDTO?: Named | null
  supplierDTO?: Named | null
  rdcDTO?: Named | null
}

export interface Evaluation {
  bill: EvaluatedBill
  /** "20" purchase stock-in, "33" distribution receipt, "42" supplier delivery receipt. */
  billType: '20' | '33' | '42'
  title?: string
  /** The distribution centre is scored, not the supplier. */
  ofCentre?: boolean
  disabled?: boolean
}

/** Lets the user score whoever delivered the goods; ends when the scores are saved. */
export const evaluate = (evaluation: Evaluation): Promise<unknown> => openPopup(EvaluationPage, evaluation)
