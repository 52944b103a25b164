import { ref, type Ref } from 'vue'
import { onStale } from './onStale'

/** Today, also for those who leave the app open over midnight. */
export function useToday(): Readonly<Ref<Date>> {
  const today = ref(new Date())
  onStale(() => (today.value = new Date()))
  return today
}
