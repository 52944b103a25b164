import { ref, type Ref } from 'vue'
import { onStale } from './onStale'

/** Today's date, which also changes at midnight while the app is open. */
export function useToday(): Readonly<Ref<Date>> {
  const today = ref(new Date())
  onStale(() => (today.value = new Date()))
  return today
}
