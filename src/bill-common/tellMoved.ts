import { showAlert } from '@/ui/messages'

/** Tells that others have changed what an action is about, and names what can't be stored any more. */
export function tellMoved(lost: readonly (string | undefined)[] = []): Promise<void> {
  const message = lost.length ? `以下修改没有保存：<br/>${lost.join('、')}` : '请核对后再操作'
  return showAlert({ message: `单据状态已改变，${message}` })
}
