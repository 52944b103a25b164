import { shell, type Recording } from '../shell'
import { getFileFullPath } from './files'
import { warnMissing } from './refusal'

let current: { recording: Recording; fileName: string; getFullPath: boolean } | undefined

export const media = {
  startRecord({ fileName, getFullPath = true }: { fileName: string; getFullPath?: boolean }): void {
    if (!shell.recorder) warnMissing('media.startRecord')
    const recording = shell.recorder?.start(fileName)
    current = recording && { recording, fileName, getFullPath }
    // An error while recording is told by `stopRecord`, which the user comes to sooner or later.
    recording?.finished.catch(() => {})
  },

  /** The recorded file's address or name; fails with the recorder's error. */
  async stopRecord(): Promise<string> {
    if (!current) throw new Error('Nothing was recorded')
    const { recording, fileName, getFullPath } = current
    recording.stop()
    await recording.finished
    return getFullPath ? getFileFullPath(fileName) : fileName
  },
}
