/*
 * Tests how the built app is served, using a small folder of fake build output and requests
 * injected without a network. The cases cover the fallback to the page, compression, caching and
 * the security policy. All tests share one app, which only reads the folder when `serveClient` is
 * called, so the files have to be written first.
 */
import { createHash } from 'node:crypto'
import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import fastify from 'fastify'
import { expect, test } from 'vitest'
import { serveClient } from './serveClient'

const folder = mkdtempSync(join(tmpdir(), 'zorvi-'))
mkdirSync(join(folder, 'assets'))
/**
 * Has Windows line endings and two scripts, of which only the second is inline and needs a hash.
 */
const page = '<script src="/assets/a.js"></script>\r\n<script async>\r\nearly()</script>'
writeFileSync(join(folder, 'index.html'), page)
writeFileSync(join(folder, 'assets/a.js'), 'script')
// Differs from the plain file, so that the body reveals which variant was sent. As there is no
// `.br` file, a client that accepts both encodings gets this one.
writeFileSync(join(folder, 'assets/a.js.gz'), 'smaller')
const app = fastify()
serveClient(app, folder)

test.each([
  ['/', {}, 200, page],
  ['/invitation/1?from=ana', { accept: 'text/html' }, 200, page],
  ['/missing.png', { accept: 'image/*' }, 404, undefined],
  ['/api/unknown', { accept: 'text/html' }, 404, undefined],
  ['/assets/a.js', {}, 200, 'script'],
  ['/assets/a.js', { 'accept-encoding': 'gzip, br' }, 200, 'smaller'],
])('serves %s for %o with status %i and a matching security policy', async (url, headers, status, body) => {
  const reply = await app.inject({ url, headers })
  expect(reply.statusCode).toBe(status)
  if (body) expect(reply.body).toBe(body)
  const policy = reply.headers['content-security-policy']
  // Browsers hash a script after turning "\r\n" into "\n", so the expected text starts with a
  // single "\n".
  const inlineScriptHash = createHash('sha256').update('\nearly()').digest('base64')
  const allowedHash = body === page ? ` 'sha256-${inlineScriptHash}'` : ''
  expect(policy).toContain(`script-src 'self' 'wasm-unsafe-eval'${allowedHash};`)
  // Only the app's page forbids all embedding. Other responses, including 404, get the policy that
  // allows Zorvi's own pages to embed them.
  expect(policy).toContain(`frame-ancestors '${body === page ? 'none' : 'self'}'`)
})

test.each([
  ['Version/17.4 Mobile/15E148 Safari/604.1', '605.1.15', 'no-store'],
  ['Chrome/140.0.0.0 Mobile Safari/537.36', '537.36', 'no-cache'],
])('disables the bfcache in Safari only: %s → $2', async (browser, engine, cacheControl) => {
  // Both user agents mention AppleWebKit and Safari, so neither word is enough to tell the
  // browsers apart.
  const headers = { 'user-agent': `Mozilla/5.0 AppleWebKit/${engine} (KHTML, like Gecko) ${browser}` }
  const reply = await app.inject({ url: '/', headers })
  expect(reply.headers).toMatchObject({ 'cache-control': cacheControl, vary: 'Accept-Encoding, User-Agent' })
})

test('responds with 304 to a request for an unchanged file', async () => {
  const { etag } = (await app.inject('/')).headers
  const reply = await app.inject({ url: '/', headers: { 'if-none-match': etag } })
  expect([reply.statusCode, reply.body]).toEqual([304, ''])
})
