import { defineAsyncComponent } from 'vue'

/** Few lines are weighed: the screens load with their first use. */
export const weighingTags = {
  'qy-weigh': defineAsyncComponent(() => import('./QyWeigh.vue')),
  'qy-weigh-switch': defineAsyncComponent(() => import('./QyWeighSwitch.vue')),
}
