import { Declined, showAlert } from '@/ui/messages'

/** Ends an action: others have changed what it is about. Names what can't be stored any more. */
export async function tellMoved(lost: readonly (string | undefined)[] = []): Promise<never> {
  const message = lost.length ? `以下修改没有保存：<br/>${lost.join('、')}` : '请核对后再操作'
  await showAlert({ message: `单据状态已改变，${message}` })
  throw new Declined()
}
