import type { Shell } from '../types'

const recordings = new Map<string, string>()

/** "Records" the given text and uploads it as a file. */
export const playedRecorder = (said: () => string): Pick<Shell, 'recorder' | 'files' | 'uploader'> => ({
  recorder: {
    start: (fileName) => ({
      stop: () => recordings.set(fileName, said()),
      finished: Promise.resolve(),
    }),
  },
  files: { addressOf: async (fileName) => `played/${fileName}` },
  uploader: {
    async send({ postUrl, fileKey, fileName, params }) {
      const form = new FormData()
      form.append(fileKey, new Blob([recordings.get(fileName) ?? '']), fileName)
      for (const [name, value] of Object.entries(params)) form.append(name, String(value))
      // A page can only reach its own server.
      const { pathname, search } = new URL(postUrl)
      const answer = await fetch(pathname + search, {
        method: 'POST',
        body: form,
        // Old engines send no cookies by default.
        credentials: 'same-origin',
      })
      return answer.text()
    },
  },
})
