import { defineComponent, h, toValue, type Component, type ComputedRef, type MaybeRefOrGetter } from 'vue'
import type { BillButton } from '@/ui/kit/qy/QyBillBtn.vue'
import type { ContentDefinition } from './BillContent.vue'
import BillScreen from './BillScreen.vue'
import type { BillLine } from './lines'
import type { Row } from '@/ui/rows/rows'
import type { BillEditor } from './useBillEditor'

/** A bill with its buttons, and the content of its screen: header and lines, or only rows of the header. */
export type ShownBill<Header extends object, Line extends BillLine> = {
  bill: BillEditor<Header, Line>
  buttons: ComputedRef<BillButton[]>
  /** The bill's number by default. */
  title?: MaybeRefOrGetter<string | undefined>
  /** The number of buttons in the bar; further ones move behind "更多". */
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
