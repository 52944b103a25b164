import { shell, type Recording } from '../shell'
import { attempt, inTime } from './attempt'
import { getFileFullPath } from './files'
import { warnMissing } from './refusal'

let current: { recording: Promise<Recording>; fileName: string; getFullPath: boolean } | undefined

export const media = {
  startRecord({ fileName, getFullPath = true }: { fileName: string; getFullPath?: boolean }): void {
    if (!shell.recorder) warnMissing('media.startRecord')
    const recording = attempt(shell.recorder, async (recorder) => recorder.start(fileName))
    current = { recording, fileName, getFullPath }
    // `stopRecord` reports the error; this only avoids an unhandled rejection until then.
    recording.then(({ finished }) => finished).catch(() => {})
  },

  /** Returns the recorded file's address or name; rejects with the recorder's error. */
  async stopRecord(): Promise<string> {
    if (!current) throw new Error('Nothing was recorded')
    const { fileName, getFullPath } = current
    const recording = await current.recording
    recording.stop()
    await inTime(recording.finished)
    return getFullPath ? getFileFullPath(fileName) : fileName
  },
}
