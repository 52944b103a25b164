import ProField from './ProField.vue'
import ProNumberField from './ProNumberField.vue'
import ProSearch from './ProSearch.vue'

export const proTags = {
  'pro-field': ProField,
  'pro-number-field': ProNumberField,
  'pro-search': ProSearch,
}

declare module 'vue' {
  interface GlobalComponents {
    'pro-field': typeof import('./ProField.vue').default
    'pro-number-field': typeof import('./ProNumberField.vue').default
    'pro-search': typeof import('./ProSearch.vue').default
  }
}
