export const emptyPasswords = { oldPwd: '', newPwd: '', newPwdAffirm: '' }

export type Passwords = typeof emptyPasswords

const maxLength = 50
const tooLong = '密码长度超过50个字符'

/** Returns a message per field, "" if the field is valid. If several checks fail, the last one counts. */
export function checkPasswords({ oldPwd, newPwd, newPwdAffirm }: Passwords): Passwords {
  const messages = { ...emptyPasswords }
  if (!oldPwd) messages.oldPwd = '请输入原密码'
  if (oldPwd.length > maxLength) messages.oldPwd = tooLong
  if (!newPwd) messages.newPwd = '请输入新密码'
  if (newPwd === oldPwd) messages.newPwd = '原密码与新密码不能相同'
  if (newPwd.length > maxLength) messages.newPwd = tooLong
  if (!newPwdAffirm) messages.newPwdAffirm = '请确认密码'
  if (newPwdAffirm.length > maxLength) messages.newPwdAffirm = tooLong
  if (newPwdAffirm !== newPwd) messages.newPwdAffirm = '两次录入新密码不一致'
  return messages
}
