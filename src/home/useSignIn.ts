import { reactive, ref } from 'vue'
import { router } from '@/core/router'
import { store } from '@/core/state/store'
import { $qyUtils } from '@/core/state/utils'
import { $qyNative } from '@/device/bridge'
import { $qyApi } from '@/server'
import { showAlert, showConfirm } from '@/ui/messages'
import { syncAuth } from './syncAuth'

interface Account {
  code: string
  id: string
  loginFlag: string
  name: string
  username: string
  uuid: string
  organType: string
  shopId: string
  shopName: string
  autoAllApprovalHouse: string
}

interface SignInAnswer {
  /** Stands only in an answer that is no sign-in: the account is signed in on another device. */
  alreadyLoggedIn?: boolean
  accounts?: Account[]
}

const required = {
  netAddress: '请输入网址',
  urserName: '请输入账号',
  password: '请输入密码',
}

export type SignInField = keyof typeof required

export const signInFields = Object.keys(required) as SignInField[]

export function useSignIn() {
  const form = reactive({
    netAddress: store.netAddressX || store.appSubject.appSubjectNetAddress,
    urserName: store.urserNameX,
    password: '',
  })
  const errorMessage = reactive({ netAddress: '', urserName: '', password: '' })

  /** Whose sign-in on another device the user agreed to end; another account is asked for anew. */
  const forcedFor = ref('')
  const signature = () => JSON.stringify([form.netAddress, form.urserName])

  function validate(): boolean {
    for (const field of signInFields) errorMessage[field] = form[field] ? '' : required[field]
    return signInFields.every((field) => form[field])
  }

  async function signIn(): Promise<void> {
    if (!validate()) return
    // In memory only: the request goes to the typed server, which is kept when it has accepted the user.
    store.SETSTATE({ netAddressX: form.netAddress })
    const { password } = form
    const answer = await $qyApi<SignInAnswer>('common.login')({
      data: {
        username: form.urserName,
        password,
        deviceId: $qyNative.device.getUuid(),
        ...(forcedFor.value === signature() && { forceLogin: true }),
      },
    })
    forcedFor.value = ''

    if (answer.alreadyLoggedIn === undefined) return enter(answer, password)
    store.SET_LOGINER({ loginerPassword: password })
    if (!answer.alreadyLoggedIn) return showAlert({ message: '登录失败，该账号在其他设备已登录！' })
    await showConfirm({ message: '当前账号在其他设备登录，是否继续登录？' })
    forcedFor.value = signature()
    return signIn()
  }

  /** A `j4` server knows the device for 30 days after the last sign-in. */
  function silentSignIn(): void {
    if (!$qyUtils.appTypeIs('j4') || !form.netAddress || !store.loginer.loginerUuid) return
    store.SETSTATE({ netAddressX: form.netAddress })
    $qyApi<SignInAnswer>('common.silentLogin').then(enter).catch(() => $qyNative.jpushCleanAlias())
  }

  async function enter({ accounts }: SignInAnswer, password?: string): Promise<void> {
    const account = accounts?.[0]
    if (!account) return showAlert({ message: '登录失败，服务器没有返回账号信息！' })

    if (password !== undefined) store.SET_LOGINER({ loginerPassword: password })
    store.SET_STATE_LOCAL({
      netAddressX: form.netAddress,
      urserNameX: form.urserName,
      deviceId: $qyNative.device.getUuid(),
    })
    store.SET_LOGINER({
      loginerCode: account.code,
      loginerId: account.id,
      loginFlag: account.loginFlag,
      loginerName: account.name,
      loginerUserName: account.username,
      loginerUuid: account.uuid,
      loginerOrganType: account.organType,
      loginerShopId: account.shopId,
      loginerShopName: account.shopName,
      autoAllApprovalHouse: account.autoAllApprovalHouse,
    })
    if (form.urserName !== 'admin') $qyNative.jpushSetAlias(account.id)
    await syncAuth()
    await router.replace('/main/home')
  }

  return { form, errorMessage, signIn, silentSignIn }
}
