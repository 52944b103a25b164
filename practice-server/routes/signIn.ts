import { accounts, silentToken, type Account } from '../data/people'
import { Refusal, type Call, type CallBeforeSignIn, type Route } from '../route'
import { newId, type World } from '../world'

const passwordOf = (world: World, { username, password }: Account) => world.passwords[username] ?? password

function accountOf({ world, fields }: CallBeforeSignIn): Account {
  const { username, password, uuid } = fields
  const account = accounts.find((known) => known.username === username)
  const known = account && (uuid === silentToken(account.username) || password === passwordOf(world, account))
  if (!known) throw new Refusal('账号或密码错误')
  return account
}

function signIn(call: CallBeforeSignIn) {
  const { world, fields } = call
  const account = accountOf(call)
  const deviceId = String(fields.deviceId ?? '')
  const elsewhere = [...world.signIns.values()].filter(
    (other) => other.username === account.username && other.deviceId !== deviceId && !other.takenOver,
  )
  if (elsewhere.length > 0) {
    if (fields.uuid !== undefined) throw new Refusal('您的账号已在其他设备上登陆')
    if (account.exclusive || fields.forceLogin !== true) return { alreadyLoggedIn: !account.exclusive }
    for (const other of elsewhere) other.takenOver = true
  }

  const loginFlag = newId(world, `token${Date.now()}`)
  world.signIns.set(loginFlag, { username: account.username, deviceId, takenOver: false })
  const { id, code, name, username, organType, shopId, shopName } = account
  return {
    accounts: [
      {
        ...{ id, code, name, username, organType, shopId, shopName, loginFlag },
        uuid: silentToken(account.username),
        autoAllApprovalHouse: 0,
      },
    ],
  }
}

function signOut({ world, fields }: CallBeforeSignIn) {
  for (const [token, { username, deviceId }] of world.signIns) {
    if (username === fields.username && deviceId === fields.deviceId) world.signIns.delete(token)
  }
  return {}
}

function changePassword({ world, account, fields }: Call) {
  if (fields.password !== passwordOf(world, account)) throw new Refusal('原密码错误')
  world.passwords[account.username] = String(fields.newPassword)
  return { message: '密码修改成功' }
}

export const routes: Route[] = [
  { path: '/login', verb: 'POST', open: true, answer: signIn },
  { path: '/logout', verb: 'POST', open: true, answer: signOut },
  { path: '/accounts/:shop/users/:user', verb: 'PUT', m: 'changePwd', answer: changePassword },
]
