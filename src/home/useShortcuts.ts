import { computed, reactive, ref } from 'vue'
import { $qyUtils } from '@/core/state/utils'
import { $qyHttp, userUrl } from '@/server'
import { $qyToast, showConfirm } from '@/ui/messages'
import { getManageModule, type ModuleRecord } from './modules'

interface ShortcutAnswer {
  message?: string
  /** The keys of the first record are the user's shortcuts. */
  functionMapData?: Record<string, unknown>[]
}

const maxShortcuts = 12

const codesOf = ({ functionMapData }: ShortcutAnswer) => Object.keys(functionMapData?.[0] ?? {})

/**
 * Returns the shortcut to remove before another can be added, if the limit is reached.
 * Stops if the user declines.
 */
export async function firstToGo<Shortcut>(shortcuts: readonly Shortcut[]): Promise<Shortcut | undefined> {
  if (shortcuts.length !== maxShortcuts) return undefined
  await showConfirm({ message: '确定删除第一条吗？' })
  return shortcuts[0]
}

/** Saves the shortcuts, shows the server's message, and returns the shortcuts as the server now has them. */
export async function saveShortcuts(shortcuts: readonly ModuleRecord[]): Promise<string[]> {
  const answer = await $qyHttp.requestGet<ShortcutAnswer>({
    url: userUrl('/function/saveShortcuts'),
    data: { shortcuts: shortcuts.map(({ auth }) => auth).join(',') },
  })
  await $qyToast.success(answer.message)
  return codesOf(answer)
}

/** The modules of the home screen: the user's shortcuts, and the other modules by kind. */
export function useShortcuts() {
  const manageModule = getManageModule()
  /** The bill types of the shortcuts; undefined until they are loaded. */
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

  /** Shows the saved shortcuts again, also after a failure. */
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
