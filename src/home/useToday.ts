import { onScopeDispose, ref, type Ref } from 'vue'

const MINUTE = 60_000

/** Today, also for those who leave the app open over midnight. */
export function useToday(): Readonly<Ref<Date>> {
  const today = ref(new Date())
  const clock = setInterval(() => (today.value = new Date()), MINUTE)
  onScopeDispose(() => clearInterval(clock))
  return today
}
