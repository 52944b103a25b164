import { shell, type AppInformation } from '../shell'
import { attempt, inTime } from './attempt'
import { warnMissing } from './refusal'

const versionParts = (version: string): number[] => version.split('.').map((part) => parseInt(part, 10) || 0)

function isNewerVersion(version: string, than: string): boolean {
  const [offered, own] = [versionParts(version), versionParts(than)]
  if (offered.length !== 3 || own.length !== 3) return true
  const difference = offered.map((part, index) => part - (own[index] ?? 0)).find((part) => part !== 0)
  return difference !== undefined && difference > 0
}

const ask = (question: keyof AppInformation, fallback: string): Promise<string> =>
  inTime(attempt(shell.app, (app) => app[question]())).then(
    (answer) => answer || fallback,
    () => fallback,
  )

export const appInformation = {
  getPackageName: () => ask('packageName', 'com.kestrow.lumaEdi'),
  getVersionNumber: () => ask('versionNumber', '1.0.0'),
  getAppName: () => ask('name', '云仓行'),

  /** Returns "1" if the server offers a newer version than the running one, else "0". */
  checkVersion: async (serverVersion: string): Promise<'0' | '1'> =>
    isNewerVersion(serverVersion, await appInformation.getVersionNumber()) ? '1' : '0',
}

function deviceField(field: 'platform' | 'uuid' | 'serial', fallback: string): string {
  const value = shell.device?.[field]
  if (!value) warnMissing(`device.${field}`)
  return value || fallback
}

export const device = {
  getPlatform: () => deviceField('platform', 'default-device-platform-web'),
  getUuid: () => deviceField('uuid', 'default-device-uuid-1'),
  getSerial: () => deviceField('serial', 'default-device-serial-web'),
}

export const network = {
  getNetworkState: (): string => shell.network?.type ?? 'unknown',
  isNetworkEnabled: (): boolean => network.getNetworkState() !== 'none',
}
