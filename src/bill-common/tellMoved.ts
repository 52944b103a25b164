import { showAlert } from '@/ui/messages'

/**
 * Tells that others have changed what an action is about, and names what can't be stored any more. The action has ended:
 * all else that was changed still waits on the screen.
 */
export function tellMoved(lost: readonly (string | undefined)[] = []): Promise<void> {
  const named = lost.length ? `以下修改无法保存：<br/>${lost.join('、')}<br/>` : ''
  return showAlert({ message: `单据状态已改变，${named}请核对后再操作` })
}
