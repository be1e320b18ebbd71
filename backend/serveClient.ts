import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { FastifyInstance } from 'fastify'
import { lookup } from 'mrmime'
import { isWebKitUserAgent } from '../src/platform/device/isWebKitUserAgent'
import { isBackendPath } from '../src/platform/serviceWorker/backendPaths'

const contentSecurityPolicy = [
  "default-src 'self'",
  "script-src 'self' 'wasm-unsafe-eval'",
  "style-src 'self'",
  // The assistant's answers can contain media from any website. The demo back end's fake websites are subdomains of
  // localhost.
  "img-src 'self' https: http://*.localhost:* blob: data:",
  "media-src 'self' https: blob: data:",
  // Developers can connect to a back end on their local network.
  "connect-src 'self' https: http: wss: ws: blob: data:",
  "frame-src 'self' https: blob:",
  "worker-src 'self' blob:",
  "object-src 'none'",
  "base-uri 'none'",
  "form-action 'none'",
].join('; ')

/** The app shows Zorvi's own pages in iframes. */
const ownPagesPolicy = `${contentSecurityPolicy}; frame-ancestors 'self'`

/**
 * Keeps other websites from embedding the app (clickjacking), and allows the inline scripts of the page by their
 * hashes. Browsers normalize line endings before they compute a hash.
 */
function appPolicyFor(page: string): string {
  const scripts = page.replace(/\r\n?/g, '\n').matchAll(/<script(?![^>]* src=)[^>]*>(.*?)<\/script>/gs)
  const hashes = Array.from(scripts, ([, text]) => createHash('sha256').update(text!).digest('base64'))
  const allowed = ["'wasm-unsafe-eval'", ...hashes.map((hash) => `'sha256-${hash}'`)].join(' ')
  return `${contentSecurityPolicy.replace("'wasm-unsafe-eval'", allowed)}; frame-ancestors 'none'`
}

/** Displays third-party pages, whose scripts may run. See public/foreign.html. */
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

/** Precompressed variants that the build writes, smallest first. */
const encodings = [
  ['br', '.br'],
  ['gzip', '.gz'],
] as const

interface ClientFile {
  type: string
  etag: string
  /** By encoding, with the uncompressed file under "". */
  bodies: Map<string, Buffer>
}

/**
 * Serves the built app, with index.html for every path that isn't a file. Reads all files at startup, so that a build
 * while the server is running never mixes two versions.
 */
export function serveClient(app: FastifyInstance, folder: string): void {
  const files = readFiles(folder)
  const indexPage = files.get('/index.html')
  const appPolicy = appPolicyFor(String(indexPage?.bodies.get('')))

  app.get('/*', (request, reply) => {
    const path = request.url.split('?')[0]!
    const isPage = !isBackendPath(path) && request.headers.accept?.includes('text/html')
    const file = files.get(path) ?? (isPage ? indexPage : undefined)
    if (!file) return reply.callNotFound()

    const hasHashInName = path.startsWith('/assets/')
    reply.header('Cache-Control', hasHashInName ? 'public, max-age=31536000, immutable' : 'no-cache')
    reply.header('ETag', file.etag).header('Vary', 'Accept-Encoding').type(file.type)
    if (file === indexPage) {
      reply.header('Content-Security-Policy', appPolicy).header('Vary', 'Accept-Encoding, User-Agent')
      // Over https, `no-store` disables Safari's bfcache. Safari would freeze the page even while it is writing to
      // IndexedDB, and the next page would wait for the database forever. Chrome handles this, so it keeps its bfcache.
      if (isWebKitUserAgent(request.headers['user-agent'])) reply.header('Cache-Control', 'no-store')
    }
    if (request.headers['if-none-match'] === file.etag) return reply.status(304).send()

    const acceptedEncodings = request.headers['accept-encoding'] ?? ''
    const encoding = encodings.find(
      ([name]) => file.bodies.has(name) && acceptedEncodings.includes(name),
    )?.[0]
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
    // `lookup` doesn't know the character maps and fonts of the PDF viewer.
    const mimeType = lookup(name) ?? (/\.(bcmap|pfb)$/.test(name) ? 'application/octet-stream' : undefined)
    if (!mimeType || encodings.some(([, extension]) => name.endsWith(extension))) continue
    const path = join(folder, name)
    const plain = readFileSync(path)
    const bodies = new Map([['', plain]])
    for (const [encoding, extension] of encodings) {
      if (existsSync(path + extension)) bodies.set(encoding, readFileSync(path + extension))
    }
    const etag = `"${createHash('sha256').update(plain).digest('base64url')}"`
    files.set(`/${name}`, { type: mimeType, etag, bodies })
  }
  files.set('/', files.get('/index.html')!)
  return files
}
