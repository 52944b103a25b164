import { isIOS } from '@/core/pure/platform'
import { store } from '@/core/state/store'
import { $qyNative } from '@/device/bridge'
import { isAsking, showConfirm, showForGood, Stopped } from '@/ui/messages'
import { callApi } from './api'

interface VersionRecord {
  /** Where this device downloads it. */
  url: string
  version: string
  isForced: boolean
}

interface VersionAnswer {
  systemParams?: {
    jqzAndroidUrl?: string | null
    jqzIOSUrl?: string | null
    jqzVersion?: string | null
    updateForceFlag?: unknown
  }[]
}

/** Some servers send their flags as texts. */
const isSet = (flag: unknown) => Boolean(flag) && flag !== '0' && flag !== 'false'

/** Gives nothing where no version was published, or none that can be read or downloaded. */
async function fetchVersionRecord(): Promise<VersionRecord | undefined> {
  const { systemParams } = await callApi<VersionAnswer>('common.getVersionUpdate')
  const { jqzAndroidUrl, jqzIOSUrl, jqzVersion, updateForceFlag } = systemParams?.[0] ?? {}
  const url = isIOS() ? jqzIOSUrl : jqzAndroidUrl
  const version = String(jqzVersion)
  if (!url || !/^\d+(\.\d+)*$/.test(version)) return undefined
  return { url, version, isForced: isSet(updateForceFlag) }
}

async function compareVersionRecord(record: VersionRecord | undefined): Promise<boolean> {
  const hasNewVersion = record !== undefined && (await $qyNative.checkVersion(record.version)) !== '0'
  store.SETSTATE({ hasNewVersion })
  return hasNewVersion
}

function showUpdateDialog({ url, isForced }: VersionRecord): void {
  const download = () => $qyNative.openInBrowser(url, '_system')
  // Apple's store forbids apps to lock their users out.
  if (isForced && !isIOS()) return showForGood('发现强制更新版本,请下载安装!', download)
  showConfirm({ title: '', message: '发现新版本,是否下载?' }).then(download, () => {
    // Where another dialog has taken its place, the user hasn't declined anything.
    if (!isAsking()) store.SETSTATE({ ignoreVersionUpdate: true })
  })
}

/**
 * Offers the server's newer version for download. Completes only when the app is up to date; else the
 * dialogs are all there is, and the caller's next step doesn't run.
 */
export async function $qyVerCheck(): Promise<void> {
  const record = await fetchVersionRecord()
  const hasNewVersion = await compareVersionRecord(record)
  if (store.ignoreVersionUpdate) throw new Stopped()
  if (!record || !hasNewVersion) return
  showUpdateDialog(record)
  throw new Stopped()
}
