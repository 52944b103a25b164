import { randomUUID } from 'node:crypto'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { fileURLToPath } from 'node:url'
import { runnerImport, type Connect, type Plugin } from 'vite'
import type { Outgoing, serve } from './server'

type Server = { serve: typeof serve }
type Worlds = Parameters<typeof serve>[0]

const folder = fileURLToPath(new URL('.', import.meta.url))

/**
 * Adds the practice server to Vite's development and preview servers. The code is loaded with the first
 * request and again after changes; the stored data survives a reload.
 */
export function practiceServer(): Plugin {
  const worlds: Worlds = new Map()
  let loading: Promise<Server> | undefined
  let working: Server | undefined

  /** If the changed code doesn't load, the last working version goes on. */
  async function load(): Promise<Server> {
    try {
      const { module } = await runnerImport<Server>(`${folder}server.ts`, { logLevel: 'error' })
      return (working = module)
    } catch (error) {
      console.error('practice server:', error)
      if (!working) throw error
      return working
    }
  }

  const handle: Connect.NextHandleFunction = async (request, response, next) => {
    const url = request.url ?? ''
    if (!/\/mbapi\/|^\/practice\//.test(url)) return next()
    try {
      loading ??= load()
      const { serve } = await loading
      const cookies = readCookies(request)
      const body = await readBody(request)
      const answer = await serve(worlds, { verb: request.method ?? 'GET', url, cookies, body })
      if (!answer) return next()
      if (!cookies.session) response.setHeader('Set-Cookie', `session=${randomUUID()}; Path=/; HttpOnly`)
      send(response, answer)
    } catch (error) {
      next(error)
    }
  }

  return {
    name: 'practice-server',
    configureServer({ middlewares, watcher }) {
      middlewares.use(handle)
      watcher.on('all', (_event, file) => {
        if (file.startsWith(folder)) loading = undefined
      })
    },
    configurePreviewServer({ middlewares }) {
      middlewares.use(handle)
    },
  }
}

function readCookies({ headers }: IncomingMessage): Record<string, string> {
  const pairs = (headers.cookie ?? '').split('; ').map((pair) => pair.split('=', 2))
  return Object.fromEntries(pairs)
}

/** Reads a JSON body, or the fields of a form, with files as data URLs. */
async function readBody(request: IncomingMessage): Promise<unknown> {
  const chunks: Buffer[] = []
  for await (const chunk of request) chunks.push(chunk as Buffer)
  const body = Buffer.concat(chunks)
  const type = request.headers['content-type'] ?? ''
  if (!type.startsWith('multipart/form-data')) return parseJson(body.toString())

  const form = await new Response(body, { headers: { 'content-type': type } }).formData()
  const fields: Record<string, unknown> = {}
  for (const name of new Set(form.keys())) {
    const values = await Promise.all(form.getAll(name).map(asText))
    fields[name] = name.endsWith('[]') ? values : values[0]
  }
  return fields
}

async function asText(value: string | File): Promise<string> {
  if (typeof value === 'string') return value
  return `data:${value.type};base64,${Buffer.from(await value.arrayBuffer()).toString('base64')}`
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

function send(response: ServerResponse, { status, body }: Outgoing): void {
  if (body === undefined) {
    response.destroy()
    return
  }
  const isPage = typeof body === 'string'
  response.writeHead(status, {
    'Content-Type': `${isPage ? 'text/html' : 'application/json'}; charset=utf-8`,
  })
  response.end(isPage ? body : JSON.stringify(body))
}
