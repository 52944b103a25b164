/**
 * Defines which files each kind of upload takes. The same table serves the file input, through
 * `accept`, and `refuseFile`, which checks the name and then the size of a chosen file.
 */
export type FileKind = 'file' | 'image' | 'word' | 'excel' | 'video'

interface Kind {
  /** The `accept` attribute of the file input: the files that the phone offers. */
  accept?: string
  /**
   * Lower case with the leading dot, because `refuseFile` compares them exactly and lists them in
   * its message.
   */
  extensions: readonly string[]
}

const pictures = ['.jpg', '.jpeg', '.png', '.gif']

export const fileKinds: Record<FileKind, Kind> = {
  file: {
    accept: '*',
    extensions: [
      '.doc',
      '.docx',
      '.xls',
      '.xlsx',
      '.ppt',
      '.pptx',
      '.key',
      '.pages',
      '.numbers',
      '.pdf',
      ...pictures,
    ],
  },
  image: { accept: 'image/gif, image/jpeg, image/png', extensions: pictures },
  word: {
    accept:
      '.doc,.docx,application/msword,application/vnd.openxmlformats-officedocument.wordprocessingml.document',
    extensions: ['.doc', '.docx'],
  },
  excel: {
    accept:
      '.xls,.xlsx,application/vnd.openxmlformats-officedocument.spreadsheetml.sheet,application/vnd.ms-excel',
    extensions: ['.xls', '.xlsx'],
  },
  video: { extensions: ['.mp4', '.ogg', '.webm'] },
}

/** Returns the message for a file that isn't allowed, or undefined if it is. */
export function refuseFile(file: File, kind: FileKind, megabytes: number): string | undefined {
  const { extensions } = fileKinds[kind]
  // For a name without a dot, `lastIndexOf` gives -1. `Math.max` turns that into 0, so 'word' is
  // compared as a whole and refused; `slice(-1)` would compare just 'd'.
  const extension = file.name.slice(Math.max(0, file.name.lastIndexOf('.')))
  if (!extensions.includes(extension)) return `只支持格式为：${extensions.join('，')}的文件`
  // The limit itself is allowed: with 5 MB, 5242880 bytes pass and one more is refused.
  if (file.size > megabytes * 1024 * 1024) return `文件大小不能超过${megabytes}MB`
  return undefined
}
