import type { Named } from '../family'
import { openPopup } from '@/ui/popups/popups'
import EvaluationPage from './EvaluationPage.vue'

/** The bill whose delivery is scored, or the data that several bills share. */
export interface EvaluatedBill {
  id?: string
  /** The ids of several bills, joined by commas. */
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
  /** Scores the distribution centre instead of the supplier. */
  ofCentre?: boolean
  disabled?: boolean
}

/** Lets the user score a delivery, and resolves when the scores are saved. */
export const evaluate = (evaluation: Evaluation): Promise<unknown> => openPopup(EvaluationPage, evaluation)
