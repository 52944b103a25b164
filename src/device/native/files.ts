import { judgeAnswer } from '@/core/pure/envelope'
import { isIOS } from '@/core/pure/platform'
import { isRecord } from '@/core/pure/records'
import { shell } from '../shell'
import { attempt, inTime } from './attempt'
import { debug, warnMissing } from './refusal'

/** The shell only uploads short recordings, and it reports no progress. */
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
    // The response isn't JSON, such as a proxy's error page.
  }
  throw networkFailure()
}

export const getFileFullPath = (fileName: string): Promise<string> =>
  inTime(attempt(shell.files, (files) => files.addressOf(fileName, isIOS() ? 'temporary' : 'external')))

/** Uploads a local file and returns the response's `data`; rejects with the error record. */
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

/** The target "_system" means the system's browser. Without a shell, the web view opens the page. */
export function openInBrowser(address: string, target?: string, options?: string): void {
  try {
    if (shell.browser) return shell.browser.open(address, target, options)
    warnMissing('openInBrowser')
  } catch (error) {
    debug(`openInBrowser ${error}`)
  }
  window.open(address, target, options ?? 'noopener')
}
