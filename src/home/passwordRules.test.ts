import { expect, it } from 'vitest'
import { checkPasswords } from './passwordRules'

const long = 'x'.repeat(51)

it.each([
  ['', '', '', '请输入原密码', '原密码与新密码不能相同', '请确认密码'],
  ['old', '', '', '', '请输入新密码', '请确认密码'],
  ['old', 'new', '', '', '', '两次录入新密码不一致'],
  ['old', 'old', 'old', '', '原密码与新密码不能相同', ''],
  ['old', 'new', 'New', '', '', '两次录入新密码不一致'],
  [long, long, long, '密码长度超过50个字符', '密码长度超过50个字符', '密码长度超过50个字符'],
  [' ', long.slice(1), long.slice(1), '', '', ''],
])('checks "%s", "%s" and "%s"', (...texts) => {
  const [oldPwd, newPwd, newPwdAffirm, ...messages] = texts
  expect(Object.values(checkPasswords({ oldPwd, newPwd, newPwdAffirm }))).toEqual(messages)
})
