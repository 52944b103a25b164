import { isIOS } from '@/core/pure/platform'
import { store } from '@/core/state/store'
import { $qyNative } from '@/device/bridge'
import { isAsking, showConfirm, showForGood, Stopped } from '@/ui/messages'
import { callApi } from './api'

interface VersionRecord {
  /** The download address for this kind of device. */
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

/** Some servers send flags as text. */
const isSet = (flag: unknown) => Boolean(flag) && flag !== '0' && flag !== 'false'

/** Returns undefined if no version is published, or if its number or address is unusable. */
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
  // Apple's store forbids apps to lock users out.
  if (isForced && !isIOS()) return showForGood('发现强制更新版本,请下载安装!', download)
  showConfirm({ title: '', message: '发现新版本,是否下载?' }).then(download, () => {
    // If another dialog has replaced the question, the user hasn't declined the update.
    if (!isAsking()) store.SETSTATE({ ignoreVersionUpdate: true })
  })
}

/**
 * Offers the server's newer version for download. Resolves only if the app is up to date;
 * otherwise it stops the caller.
 */
export async function $qyVerCheck(): Promise<void> {
  const record = await fetchVersionRecord()
  const hasNewVersion = await compareVersionRecord(record)
  if (store.ignoreVersionUpdate) throw new Stopped()
  if (!record || !hasNewVersion) return
  showUpdateDialog(record)
  throw new Stopped()
}
