import { defineComponent, h, toValue, type Component, type ComputedRef, type MaybeRefOrGetter } from 'vue'
import type { BillButton } from '@/ui/kit/qy/QyBillBtn.vue'
import type { ContentDefinition } from './BillContent.vue'
import BillScreen from './BillScreen.vue'
import type { BillLine } from './lines'
import type { Row } from '@/ui/rows/rows'
import type { BillEditor } from './useBillEditor'

/** A bill with its buttons, and how a screen shows it: with its lines, or by rows of its header alone. */
export type ShownBill<Header extends object, Line extends BillLine> = {
  bill: BillEditor<Header, Line>
  buttons: ComputedRef<BillButton[]>
  /** The bill's number without it. */
  title?: MaybeRefOrGetter<string | undefined>
  /** Most buttons in the bar; the others move behind "更多". */
  maxBtn?: number
} & ({ content: ContentDefinition<Header, Line> } | { rows: readonly Row<Header>[] })

/** A details or create screen. `open` runs in its setup, and may use composables. */
export const billScreen = <Header extends object, Line extends BillLine>(
  open: () => ShownBill<Header, Line>,
): Component =>
  defineComponent(() => {
    const shown = open()
    const { bill, buttons, title = () => (bill.header as { sysbillCode?: string }).sysbillCode } = shown
    return () => h(BillScreen<Header, Line>, { shown, title: toValue(title), buttons: buttons.value })
  })
