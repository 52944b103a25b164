import { defineAsyncComponent } from 'vue'

/** These components load at their first use, because few users weigh goods. */
export const weighingTags = {
  'qy-weigh': defineAsyncComponent(() => import('./QyWeigh.vue')),
  'qy-weigh-switch': defineAsyncComponent(() => import('./QyWeighSwitch.vue')),
}
