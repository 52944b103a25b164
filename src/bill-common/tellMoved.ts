import { showAlert } from '@/ui/messages'

/**
 * Tells that others have changed what an action is about, and names what can't be stored any more, and what others have
 * stored of the same that the user has changed. The action has ended: all else that was changed still waits on the
 * screen, and the next save stores what is there then.
 */
export function tellMoved(
  lost: readonly (string | undefined)[] = [],
  contested: readonly string[] = [],
): Promise<void> {
  const theirs = contested.length ? `他人已保存：${contested.join('、')}` : ''
  if (theirs && !lost.length) return showAlert({ message: `${theirs}，请核对后再保存` })
  const named = lost.length ? `以下修改无法保存：<br/>${lost.join('、')}<br/>` : ''
  return showAlert({ message: `单据状态已改变，${named}${theirs && `${theirs}<br/>`}请核对后再操作` })
}
