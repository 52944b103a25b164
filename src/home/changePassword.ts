import { signedIn } from '@/core/router'
import { callApi } from '@/server'
import { isUnanswered, showAlert } from '@/ui/messages'

/** Users whose last change had no answer: the old password may hold, or the new one. */
const unsure = new Set<string>()

/**
 * Changes the password, and returns the server's message. After a lost answer the next try may be refused because the
 * new password holds already, so the user is told that as well.
 */
export async function changePassword(password: string, newPassword: string): Promise<string> {
  const user = signedIn()
  try {
    const data = { password, newPassword }
    const { message } = await callApi<{ message: string }>('common.changePassword', { data })
    unsure.delete(user)
    return message
  } catch (failure) {
    if (isUnanswered(failure)) unsure.add(user)
    else if (unsure.has(user)) await showAlert({ message: '上次提交可能已经成功，上次的新密码可能已生效' })
    throw failure
  }
}
