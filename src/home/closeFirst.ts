import { nextTick, type Ref } from 'vue'

/** Closes a page before another screen opens: an open page would refuse the navigation. */
export async function closeFirst(visibleFlag: Ref<boolean>): Promise<void> {
  visibleFlag.value = false
  await nextTick()
}
