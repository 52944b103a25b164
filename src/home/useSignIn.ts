import { onScopeDispose, reactive, ref, watch } from 'vue'
import { isLost } from '@/core/pure/envelope'
import { isRecord } from '@/core/pure/records'
import { router } from '@/core/router'
import { readPassword } from '@/core/state/credentials'
import { store } from '@/core/state/store'
import { $qyUtils } from '@/core/state/utils'
import { $qyNative } from '@/device/bridge'
import { openHeldNotification } from '@/device/push'
import { callApi, handleApiError } from '@/server'
import { runAction, showAlert, showConfirm, Stopped } from '@/ui/messages'
import { forgetOthersAuth, syncAuth } from './syncAuth'

interface Account {
  code: string
  id: string
  loginFlag: string
  name: string
  username: string
  /** The token for the silent sign-in; only on-premises servers send it. */
  uuid?: string
  organType: string
  shopId: string
  shopName: string
  autoAllApprovalHouse: string
}

interface SignInAnswer {
  /** The account is signed in on another device, so this response isn't a sign-in yet. */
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

type Form = Record<SignInField, string>
/** The form as it was sent; a silent sign-in has no typed password. */
type Sent = Omit<Form, 'password'> & { password?: string }

async function tell(failure: unknown): Promise<never> {
  if (isRecord(failure)) await handleApiError(failure)
  throw failure
}

/** Milliseconds before the silent sign-in is retried after a lost response. */
const RETRY = 3000

export function useSignIn() {
  // A token from the previous sign-in would let the user skip this screen.
  if (store.loginer.loginFlag) store.SET_LOGINER({ loginFlag: '' })

  const form = reactive<Form>({
    netAddress: store.netAddressX || store.appSubject.appSubjectNetAddress,
    urserName: store.urserNameX,
    password: '',
  })
  const errorMessage = reactive<Form>({ netAddress: '', urserName: '', password: '' })
  /** The previous user and server. */
  const { netAddress, urserName } = form

  /** Whether the next sign-in ends the one on another device. The user agrees to this per account. */
  const forceLogin = ref(false)
  watch([() => form.netAddress, () => form.urserName], () => (forceLogin.value = false))

  function validate(): boolean {
    for (const field of signInFields) errorMessage[field] = form[field] ? '' : required[field]
    return signInFields.every((field) => form[field])
  }

  /** Only kept in memory: the address is stored once its server has accepted the user. */
  const sendTo = (netAddressX: string) => store.SETSTATE({ netAddressX })

  const isBusy = ref(false)
  /** Disables the button while the app works, but not while it waits for the user. */
  function awaitAnswer<Answer>(answer: Promise<Answer>): Promise<Answer> {
    isBusy.value = true
    return answer.finally(() => (isBusy.value = false))
  }

  let silently = new AbortController()
  let retry: ReturnType<typeof setTimeout> | undefined
  /** Cancels the silent sign-in when the user signs in by hand. */
  function endSilentLogin(): void {
    silently.abort()
    clearTimeout(retry)
  }
  onScopeDispose(endSilentLogin, true)

  /** Retries after a lost response, for phones that start without a network. */
  function retrySilentLogin(failure: unknown): void {
    if (isLost(failure)) retry = setTimeout(() => void runAction(() => silentLogin(false)), RETRY)
  }

  /** The check of `isBusy` ignores a second press of the enter key. */
  async function loginHanle(): Promise<void> {
    if (isBusy.value || !validate()) return
    endSilentLogin()
    sendTo(form.netAddress)
    // The token of an earlier sign-in must not reach another server.
    if (store.loginer.loginFlag) store.SET_LOGINER({ loginFlag: '' })
    const sent = { ...form }
    const data = {
      username: sent.urserName,
      password: sent.password,
      deviceId: $qyNative.device.getUuid(),
      ...(forceLogin.value && { forceLogin: true }),
    }
    const sending = callApi<SignInAnswer>('common.login', { data, autoErrorMsg: false })
    const answer = await awaitAnswer(sending).catch((failure) => {
      retrySilentLogin(failure)
      return tell(failure)
    })
    forceLogin.value = false

    if (answer.alreadyLoggedIn == null) return enter(answer, sent)
    store.SET_LOGINER({ loginerPassword: sent.password })
    if (!answer.alreadyLoggedIn) return showAlert({ message: '登录失败，该账号在其他设备已登录！' })
    await showConfirm({ message: '当前账号在其他设备登录，是否继续登录？' })
    forceLogin.value = true
    return loginHanle()
  }

  /** Signs in without a password being typed. `j4` servers allow this for 30 days after the last sign-in. */
  async function silentLogin(loading = true): Promise<void> {
    const isLastUser = form.netAddress === netAddress && form.urserName === urserName
    if (!isLastUser || !netAddress || !store.loginer.loginerUuid || !$qyUtils.appTypeIs('j4')) return
    silently = new AbortController()
    const { signal } = silently
    const password = store.loginer.loginerPassword || (await readPassword())
    // The user may have signed in by hand while the device was reading the password.
    if (signal.aborted) return
    store.loginer.loginerPassword = password
    sendTo(netAddress)
    try {
      const answer = await callApi<SignInAnswer>('common.silentLogin', { signal, loading })
      if (answer.accounts?.[0]) await enter(answer, { netAddress, urserName })
    } catch (failure) {
      if (failure instanceof Stopped) throw failure
      $qyNative.jpushCleanAlias().catch(() => {})
      retrySilentLogin(failure)
      // Fails silently, because the user didn't ask for this sign-in.
      throw new Stopped()
    }
  }

  async function enter({ accounts }: SignInAnswer, { netAddress, urserName, password }: Sent): Promise<void> {
    const account = accounts?.[0]
    if (!account) return showAlert({ message: '登录失败，服务器没有返回账号信息！' })

    store.SET_STATE_LOCAL({
      netAddressX: netAddress,
      urserNameX: urserName,
      deviceId: $qyNative.device.getUuid(),
    })
    store.SET_LOGINER({
      ...(password && { loginerPassword: password }),
      loginerCode: account.code,
      loginerId: account.id,
      loginFlag: account.loginFlag,
      loginerName: account.name,
      loginerUserName: account.username,
      loginerUuid: account.uuid ?? '',
      loginerOrganType: account.organType,
      loginerShopId: account.shopId,
      loginerShopName: account.shopName,
      autoAllApprovalHouse: account.autoAllApprovalHouse,
    })
    forgetOthersAuth()
    // The administrator gets no alias, so the previous user's must go: this device would receive his
    // notifications.
    const isAliasSet =
      urserName === 'admin' ? $qyNative.jpushCleanAlias() : $qyNative.jpushSetAlias(account.id)
    isAliasSet.catch(() => {})
    const openHome = async () => {
      await syncAuth(false)
      if (router.currentRoute.value.path === '/login') await router.push('/main/home')
    }
    try {
      // The code of the home screen may load slowly: a second sign-in meanwhile would end this one.
      await (password ? awaitAnswer(openHome()) : openHome())
    } catch (failure) {
      if (failure instanceof Stopped) throw failure
      // The app can't be used without permissions, so the user has to sign in again, even if he has left this
      // screen with the back key.
      store.SET_LOGINER({ loginFlag: '' })
      void router.replace('/login')
      if (password) await tell(failure)
      throw failure
    }
    openHeldNotification()
  }

  return { form, errorMessage, isBusy, loginHanle, silentLogin }
}
