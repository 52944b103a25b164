import { nextTick, ref } from 'vue'
import { usePopupHistory } from '@/core/router'
import { Declined, runAction, showConfirm } from '@/ui/messages'
import type { TypingLock } from '../typingLock'

/**
 * For a popup whose work would take a while to do again: going back asks first, by the back key too, and is off
 * while an amount is being typed.
 */
export function useBackQuestion(lock: TypingLock, close: () => void, isWanted = true) {
  const asks = ref(isWanted)
  usePopupHistory(asks, () => void runAction(leave))

  async function leave(): Promise<void> {
    asks.value = false
    await nextTick()
    try {
      if (lock.isTyping.value) throw new Declined()
      if (isWanted) await showConfirm({ message: '若已修改,请先保存单据<br/>是否关闭页面?' })
    } catch (declined) {
      asks.value = isWanted
      throw declined
    }
    close()
  }

  return {
    leave,
    /** Before the popup closes with its result. */
    release: () => void (asks.value = false),
  }
}
