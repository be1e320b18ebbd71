import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { FastifyInstance } from 'fastify'
import { lookup } from 'mrmime'
import { isSafari } from '../src/platform/device/isSafari'
import { isBackendPath } from '../src/platform/serviceWorker/backendPaths'

const contentSecurityPolicy = [
  "default-src 'self'",
  "script-src 'self' 'wasm-unsafe-eval'",
  "style-src 'self'",
  // Pictures, films and sound of messages may lie anywhere. On one's own machine the stand-in's web sites are hosts of it.
  "img-src 'self' https: http://*.localhost:* blob: data:",
  "media-src 'self' https: blob: data:",
  // A developer may have a back end of their own in the same house.
  "connect-src 'self' https: http: wss: ws: blob: data:",
  "frame-src 'self' https: blob:",
  "worker-src 'self' blob:",
  "object-src 'none'",
  "base-uri 'none'",
  "form-action 'none'",
].join('; ')

/** The product's own pages are held by the app. */
const ownPagesPolicy = `${contentSecurityPolicy}; frame-ancestors 'self'`

/**
 * A page that holds the app could have its user tap on what it likes. What the build has written into the page as a script
 * may run: browsers know it by its hash, after they have made all line ends the same.
 */
function appPolicyFor(page: string): string {
  const scripts = page.replace(/\r\n?/g, '\n').matchAll(/<script(?![^>]* src=)[^>]*>(.*?)<\/script>/gs)
  const hashes = Array.from(scripts, ([, text]) => createHash('sha256').update(text!).digest('base64'))
  const allowed = ["'wasm-unsafe-eval'", ...hashes.map((hash) => `'sha256-${hash}'`)].join(' ')
  return `${contentSecurityPolicy.replace("'wasm-unsafe-eval'", allowed)}; frame-ancestors 'none'`
}

/** Holds pages that others have written; see public/foreign.html. They may bring scripts, but lead nowhere else. */
const foreignPage = '/foreign.html'
const foreignSecurityPolicy = [
  "default-src 'none'",
  "script-src 'unsafe-inline' 'unsafe-eval' https:",
  "style-src 'unsafe-inline' https:",
  "font-src 'self' https: data:",
  "img-src 'self' https: blob: data:",
  "media-src 'self' https: blob: data:",
  'connect-src https: data:',
  "base-uri 'none'",
  "form-action 'none'",
  "frame-ancestors 'self'",
].join('; ')

/** The encodings that the build offers, the smallest first. */
const encodings = [
  ['br', '.br'],
  ['gzip', '.gz'],
] as const

interface ClientFile {
  type: string
  etag: string
  /** By encoding; the plain file under "". */
  bodies: Map<string, Buffer>
}

/**
 * Serves the built app; an address that is no file is a page of the app. The files are read once, so that a build
 * beneath a running server never mixes two versions.
 */
export function serveClient(app: FastifyInstance, folder: string): void {
  const files = readFiles(folder)
  const page = files.get('/index.html')
  const appPolicy = appPolicyFor(String(page?.bodies.get('')))

  app.get('/*', (request, reply) => {
    const path = request.url.split('?')[0]!
    const isPage = !isBackendPath(path) && request.headers.accept?.includes('text/html')
    const file = files.get(path) ?? (isPage ? page : undefined)
    if (!file) return reply.callNotFound()

    const isNamedByContent = path.startsWith('/assets/')
    reply.header('Cache-Control', isNamedByContent ? 'public, max-age=31536000, immutable' : 'no-cache')
    reply.header('ETag', file.etag).header('Vary', 'Accept-Encoding').type(file.type)
    if (file === page) {
      reply.header('Content-Security-Policy', appPolicy).header('Vary', 'Accept-Encoding, User-Agent')
      // Safari freezes a page that is left even while it is writing, and the next one waits for that without end. Over https
      // this keeps it from freezing. Chrome takes care, and its page comes back as it was left.
      if (isSafari(request.headers['user-agent'])) reply.header('Cache-Control', 'no-store')
    }
    if (request.headers['if-none-match'] === file.etag) return reply.status(304).send()

    const accepted = request.headers['accept-encoding'] ?? ''
    const encoding = encodings.find(([name]) => file.bodies.has(name) && accepted.includes(name))?.[0]
    if (encoding) reply.header('Content-Encoding', encoding)
    return reply.send(file.bodies.get(encoding ?? ''))
  })

  app.addHook('onSend', async (request, reply) => {
    if (!reply.hasHeader('Content-Security-Policy')) {
      const isForeign = request.url.split('?')[0] === foreignPage
      reply.header('Content-Security-Policy', isForeign ? foreignSecurityPolicy : ownPagesPolicy)
    }
    reply.header('X-Content-Type-Options', 'nosniff')
    reply.header('Referrer-Policy', 'same-origin')
  })
}

function readFiles(folder: string): Map<string, ClientFile> {
  const files = new Map<string, ClientFile>()
  for (const name of readdirSync(folder, { recursive: true, encoding: 'utf8' })) {
    const type = lookup(name) ?? (/\.(bcmap|pfb)$/.test(name) ? 'application/octet-stream' : undefined)
    if (!type || encodings.some(([, ending]) => name.endsWith(ending))) continue
    const path = join(folder, name)
    const plain = readFileSync(path)
    const bodies = new Map([['', plain]])
    for (const [encoding, ending] of encodings) {
      if (existsSync(path + ending)) bodies.set(encoding, readFileSync(path + ending))
    }
    const etag = `"${createHash('sha256').update(plain).digest('base64url')}"`
    files.set(`/${name}`, { type, etag, bodies })
  }
  files.set('/', files.get('/index.html')!)
  return files
}
