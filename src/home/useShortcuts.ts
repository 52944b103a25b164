import { computed, reactive, ref } from 'vue'
import { $qyUtils } from '@/core/state/utils'
import { $qyHttp, userUrl } from '@/server'
import { $qyToast, showConfirm } from '@/ui/messages'
import { getManageModule, type ModuleRecord } from './modules'

interface ShortcutAnswer {
  message?: string
  /** Its first record has the user's shortcuts as keys. */
  functionMapData?: Record<string, unknown>[]
}

const maxShortcuts = 12

const codesOf = ({ functionMapData }: ShortcutAnswer) => Object.keys(functionMapData?.[0] ?? {})

/** The shortcut that has to go for another one, if any; the user may decline. */
export async function firstToGo<Shortcut>(shortcuts: readonly Shortcut[]): Promise<Shortcut | undefined> {
  if (shortcuts.length !== maxShortcuts) return undefined
  await showConfirm({ message: '确定删除第一条吗？' })
  return shortcuts[0]
}

/** Answers with what the server now holds, when the user has seen that it is saved. */
export async function saveShortcuts(shortcuts: readonly ModuleRecord[]): Promise<string[]> {
  const answer = await $qyHttp.requestGet<ShortcutAnswer>({
    url: userUrl('/function/saveShortcuts'),
    data: { shortcuts: shortcuts.map(({ auth }) => auth).join(',') },
  })
  await $qyToast.success(answer.message)
  return codesOf(answer)
}

/** The modules of the home screen: the user's shortcuts, and the others by kind. */
export function useShortcuts() {
  const manageModule = getManageModule()
  /** Bill types; undefined until the server has named the user's. */
  const codes = ref<string[]>()

  const isShortcut = ({ auth }: ModuleRecord) => codes.value?.includes(auth)
  const shortcutsList = computed(() => manageModule.filter(isShortcut))
  const billManageData = computed(() => manageModule.filter((module) => !isShortcut(module)))
  const foodTypeList = computed(() =>
    billManageData.value.filter(({ moduleType }) => moduleType === 'foodSafe'),
  )
  const orderTypeList = computed(() => billManageData.value.filter(({ moduleType }) => !moduleType))

  const setOrderItem = (shortcuts: string[]) => (codes.value = shortcuts)

  async function getShortcuts(): Promise<void> {
    const answer = await $qyHttp.requestGet<ShortcutAnswer>({ url: userUrl('/function/shortcuts') })
    setOrderItem($qyUtils.appTypeIs('cld') ? [] : codesOf(answer))
  }

  const setShortcuts = (shortcuts: ModuleRecord[]) => setOrderItem(shortcuts.map(({ auth }) => auth))

  async function onAddManage(module: ModuleRecord): Promise<void> {
    const gone = await firstToGo(shortcutsList.value)
    setShortcuts([...shortcutsList.value.filter((shortcut) => shortcut !== gone), module])
  }

  const onClearManage = (module: ModuleRecord) =>
    setShortcuts(shortcutsList.value.filter(({ auth }) => auth !== module.auth))

  /** After a failure the screen shows again what the server holds. */
  const onSaveManage = () => saveShortcuts(shortcutsList.value).then(setOrderItem, getShortcuts)

  return reactive({
    getOrderManageData: computed(() => codes.value !== undefined),
    shortcutsList,
    orderTypeList,
    foodTypeList,
    billManageData,
    getShortcuts,
    onAddManage,
    onClearManage,
    onSaveManage,
  })
}

export type HomeModules = ReturnType<typeof useShortcuts>
