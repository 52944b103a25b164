/*
 * Maps the tag names used in templates to the kit's components, and declares the same tags to
 * Vue's types. Components imported at the top load together with this module. Those wrapped in
 * `defineAsyncComponent` are fetched when they are first rendered, so their code can stay out of
 * the first download; until then, a template ref to one doesn't give the component's own methods.
 * A new component needs an entry in both places: the object serves the running app, the
 * declaration serves the type checker, and nothing compares the two.
 */
import { defineAsyncComponent } from 'vue'
import LoActionSheet from './LoActionSheet.vue'
import LoAppContainer from './LoAppContainer.vue'
import LoAppPage from './LoAppPage.vue'
import LoBottomBtnBar from './LoBottomBtnBar.vue'
import LoButton from './LoButton.vue'
import LoCell from './LoCell.vue'
import LoEmpty from './LoEmpty.vue'
import LoHeader from './LoHeader.vue'
import LoIcon from './LoIcon.vue'
import LoImg from './LoImg.vue'
import LoIndexListItem from './LoIndexListItem.vue'
import LoNumberInput from './LoNumberInput.vue'
import LoNumberKeyboard from './LoNumberKeyboard.vue'
import LoStepper from './LoStepper.vue'
import LoSwitch from './LoSwitch.vue'
import LoTableColumn from './LoTableColumn.vue'
import LoVirtualTable from './LoVirtualTable.vue'
import LoVirtualTableColumn from './LoVirtualTableColumn.vue'

/** Items of a list and columns of a table never load lazily: they register in the order in which they are created. */
export const loTags = {
  'lo-action-sheet': LoActionSheet,
  'lo-app-container': LoAppContainer,
  'lo-app-page': LoAppPage,
  'lo-bottom-btn-bar': LoBottomBtnBar,
  'lo-button': LoButton,
  'lo-cell': LoCell,
  'lo-date-picker': defineAsyncComponent(() => import('./LoDatePicker.vue')),
  'lo-empty': LoEmpty,
  'lo-header': LoHeader,
  'lo-icon': LoIcon,
  'lo-img': LoImg,
  'lo-indexList': defineAsyncComponent(() => import('./LoIndexList.vue')),
  'lo-indexList-item': LoIndexListItem,
  'lo-number-input': LoNumberInput,
  'lo-number-keyboard': LoNumberKeyboard,
  'lo-pay': defineAsyncComponent(() => import('@/ui/messages/LoPay.vue')),
  'lo-price-span': defineAsyncComponent(() => import('@/ui/messages/LoPriceSpan.vue')),
  'lo-stepper': LoStepper,
  'lo-switch': LoSwitch,
  'lo-table': defineAsyncComponent(() => import('./LoTable.vue')),
  'lo-table-column': LoTableColumn,
  'lo-upload': defineAsyncComponent(() => import('./LoUpload.vue')),
  // Not lazy, because reports call its `initGrid` through a template ref.
  'lo-virtual-table': LoVirtualTable,
  'lo-virtual-table-column': LoVirtualTableColumn,
}

// `typeof loTags` would be circular here: the components' own templates use these types.
declare module 'vue' {
  // Interfaces merge, so these entries are added to the global components that Vue and other
  // libraries declare. The merging depends on this being a module, which the imports above ensure;
  // otherwise the block would declare 'vue' anew. `typeof import(...)` is a type only and vanishes
  // when compiled, so naming a lazy component here doesn't load it early. The lazy ones are given
  // the type of the component itself and not of its async wrapper, which lets templates check
  // their props like those of the others.
  interface GlobalComponents {
    'lo-action-sheet': typeof import('./LoActionSheet.vue').default
    'lo-app-container': typeof import('./LoAppContainer.vue').default
    'lo-app-page': typeof import('./LoAppPage.vue').default
    'lo-bottom-btn-bar': typeof import('./LoBottomBtnBar.vue').default
    'lo-button': typeof import('./LoButton.vue').default
    'lo-cell': typeof import('./LoCell.vue').default
    'lo-date-picker': typeof import('./LoDatePicker.vue').default
    'lo-empty': typeof import('./LoEmpty.vue').default
    'lo-header': typeof import('./LoHeader.vue').default
    'lo-icon': typeof import('./LoIcon.vue').default
    'lo-img': typeof import('./LoImg.vue').default
    'lo-indexList': typeof import('./LoIndexList.vue').default
    'lo-indexList-item': typeof import('./LoIndexListItem.vue').default
    'lo-number-input': typeof import('./LoNumberInput.vue').default
    'lo-number-keyboard': typeof import('./LoNumberKeyboard.vue').default
    'lo-pay': typeof import('@/ui/messages/LoPay.vue').default
    'lo-price-span': typeof import('@/ui/messages/LoPriceSpan.vue').default
    'lo-stepper': typeof import('./LoStepper.vue').default
    'lo-switch': typeof import('./LoSwitch.vue').default
    'lo-table': typeof import('./LoTable.vue').default
    'lo-table-column': typeof import('./LoTableColumn.vue').default
    'lo-upload': typeof import('./LoUpload.vue').default
    'lo-virtual-table': typeof import('./LoVirtualTable.vue').default
    'lo-virtual-table-column': typeof import('./LoVirtualTableColumn.vue').default
  }
}
