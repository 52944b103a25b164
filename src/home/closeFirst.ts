import { nextTick, type Ref } from 'vue'

/** An open page holds back the next navigation, as for the back key: it goes before another screen is opened. */
export async function closeFirst(visibleFlag: Ref<boolean>): Promise<void> {
  visibleFlag.value = false
  await nextTick()
}
