import { showAlert } from '@/ui/messages'

/** What others have done to something that the user was about to store, or to decide about. */
export interface Moved {
  /** What he has changed, and can't be stored any more. */
  lost?: readonly string[]
  /** What others have stored of the same that he has changed. */
  contested?: readonly string[]
  /** What others have changed beside that. */
  changed?: readonly string[]
}

/** More names than anybody reads stay untold. */
const MOST = 10

function listOf(names: readonly string[]): string {
  const shown = names.slice(0, MOST).join('、')
  return names.length > MOST ? `${shown}等${names.length}项` : shown
}

/**
 * Names what others have done. The action has ended: what the user has changed still waits on the screen, and the next
 * save stores what is there then.
 */
export function tellMoved({ lost = [], contested = [], changed = [] }: Moved = {}): Promise<void> {
  const theirs = `他人已保存：${contested.join('、')}`
  if (contested.length && !lost.length && !changed.length)
    return showAlert({ message: `${theirs}，请核对后再保存` })
  const told = [
    lost.length ? `以下修改无法保存：<br/>${lost.join('、')}<br/>` : '',
    contested.length ? `${theirs}<br/>` : '',
    changed.length ? `他人已修改：${listOf(changed)}<br/>` : '',
  ]
  return showAlert({ message: `单据状态已改变，${told.join('')}请核对后再操作` })
}
