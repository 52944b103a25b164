import { judgeAnswer } from '@/core/pure/envelope'
import { isIOS } from '@/core/pure/platform'
import { isRecord } from '@/core/pure/records'
import { shell } from '../shell'
import { attempt, inTime } from './attempt'
import { debug, warnMissing } from './refusal'

/** The shell uploads short recordings, and doesn't tell how far it is. */
const UPLOAD_TIME = 60_000

export interface FileTransfer {
  fileFullPath: string
  postUrl: string
  params?: Record<string, unknown>
}

const networkFailure = () => ({ message: '网络异常' })

function readEnvelope(text: string): Record<string, unknown> {
  try {
    const body: unknown = JSON.parse(text)
    if (isRecord(body) && typeof body.result === 'boolean') return body
  } catch {
    // Not JSON, such as the error page of a proxy.
  }
  throw networkFailure()
}

export const getFileFullPath = (fileName: string): Promise<string> =>
  inTime(attempt(shell.files, (files) => files.addressOf(fileName, isIOS() ? 'temporary' : 'external')))

/** Uploads a local file and gives the answer's `data`; fails with the error record. */
export async function fileTransfer({ fileFullPath, postUrl, params = {} }: FileTransfer): Promise<unknown> {
  const upload = {
    fileAddress: fileFullPath,
    postUrl: encodeURI(postUrl),
    fileKey: 'file',
    fileName: fileFullPath.slice(fileFullPath.lastIndexOf('/') + 1),
    mimeType: 'multipart/form-data',
    params,
  }
  const sent = attempt(shell.uploader, (uploader) => uploader.send(upload))
  const text = await inTime(sent, UPLOAD_TIME).catch(() => Promise.reject(networkFailure()))

  const verdict = judgeAnswer(200, readEnvelope(text))
  if ('failure' in verdict) throw verdict.failure
  return verdict.envelope.data
}

/** The target "_system" means the system's browser; without a shell the web view opens a page. */
export function openInBrowser(address: string, target?: string, options?: string): void {
  try {
    if (shell.browser) return shell.browser.open(address, target, options)
    warnMissing('openInBrowser')
  } catch (error) {
    debug(`openInBrowser ${error}`)
  }
  window.open(address, target, options ?? 'noopener')
}
