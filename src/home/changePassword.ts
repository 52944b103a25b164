import { signedIn } from '@/core/router'
import { callApi } from '@/server'
import { isUnanswered, showAlert } from '@/ui/messages'

/** Users whose last change had no answer: the old password may hold, or the new one. */
const unsure = new Set<string>()

/**
 * Changes the password, and returns the server's message. If a try after a lost answer is refused, the user is also told
 * that either password may hold.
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
    else if (unsure.has(user))
      await showAlert({ message: '上次提交结果未知，当前密码可能是旧密码，也可能是上次的新密码' })
    throw failure
  }
}
