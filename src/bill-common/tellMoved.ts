import { showAlert } from '@/ui/messages'

/** Changes by others that the user must hear of before a request, with the lines named. */
export interface Moved {
  /** The user's own changes that can't be stored any more. */
  lost?: readonly string[]
  /** Changes by others to fields that the user has changed too. */
  contested?: readonly string[]
  /** Other changes that the user hasn't seen. */
  changed?: readonly string[]
}

/** The number of names in a message. */
const MOST = 10

function listOf(names: readonly string[]): string {
  const shown = names.slice(0, MOST).join('、')
  return names.length > MOST ? `${shown}等${names.length}项` : shown
}

/**
 * Tells the user what others have changed. The user's changes stay on the screen, and the next save stores
 * them.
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
