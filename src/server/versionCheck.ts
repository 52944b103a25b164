import { endWithoutResult } from '@/core/pure/never'
import { isIOS } from '@/core/pure/platform'
import { store } from '@/core/state/store'
import { $qyNative } from '@/device/bridge'
import { isAsking, showConfirm, showForGood } from '@/ui/messages'
import { $qyApi } from './api'

interface VersionRecord {
  androidUrl: string
  iosUrl: string
  version: string
  updateForceFlag?: unknown
}

interface VersionAnswer {
  systemParams?: {
    jqzAndroidUrl: string
    jqzIOSUrl: string
    jqzVersion?: string | null
    updateForceFlag?: unknown
  }[]
}

async function fetchVersionRecord(): Promise<VersionRecord | undefined> {
  const { systemParams } = await $qyApi<VersionAnswer>('common.getVersionUpdate')
  const offered = systemParams?.[0]
  // A server on which no version was ever published answers with empty fields.
  if (!offered?.jqzVersion) return undefined
  return {
    androidUrl: offered.jqzAndroidUrl,
    iosUrl: offered.jqzIOSUrl,
    version: offered.jqzVersion,
    updateForceFlag: offered.updateForceFlag,
  }
}

async function compareVersionRecord(record: VersionRecord | undefined): Promise<boolean> {
  const hasNewVersion = record !== undefined && (await $qyNative.checkVersion(record.version)) !== '0'
  store.SETSTATE({ hasNewVersion })
  return hasNewVersion
}

function showUpdateDialog({ androidUrl, iosUrl, updateForceFlag }: VersionRecord): void {
  const download = () => $qyNative.openInBrowser(isIOS() ? iosUrl : androidUrl, '_system')
  // Apple's store forbids apps to lock their users out.
  if (updateForceFlag && !isIOS()) return showForGood('发现强制更新版本,请下载安装!', download)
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
  if (store.ignoreVersionUpdate) return endWithoutResult()
  if (!record || !hasNewVersion) return
  showUpdateDialog(record)
  return endWithoutResult()
}
