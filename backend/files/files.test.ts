/*
 * Tests file handling through HTTP requests injected into an app, from upload to thumbnail,
 * download, restart and account deletion. Most tests start with `signIn`, which creates an app,
 * logs in and returns helpers bound to that login. Images come from picture files, from sharp, or
 * from `blackPng`, which builds large pictures out of few bytes. Each call without a store gets a
 * new one, so tests share no records unless they pass a store and folder themselves, as the
 * restart test does.
 */
import { createDecipheriv, createHash } from 'node:crypto'
import { mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Readable } from 'node:stream'
import { crc32, deflateSync } from 'node:zlib'
import sharp from 'sharp'
import { expect, test } from 'vitest'
import { createApp } from '../createApp'
import type { Group } from '../groups/Groups'
import { Store } from '../Store'

const testImage = readFileSync(new URL('../../e2e/pictures/wide.png', import.meta.url))

/**
 * Without `dataFolder`, the option is left out entirely. The login must succeed, because the token
 * it returns goes into the helper and the headers of the tests.
 */
async function signIn(store = new Store(), dataFolder?: string) {
  const app = createApp(store, {
    skipsDelays: true,
    uploadPassphrase: 'secret',
    ...(dataFolder && { dataFolder }),
  })
  const payload = { email: 'ana@zorvi.test', password: 'zorvi-demo-1' }
  const login = await app.inject({ method: 'POST', url: '/api/auth/token_by_email', payload })
  const authorization = `Bearer ${login.json().access_token}`
  const upload = async (
    content: Uint8Array<ArrayBuffer>,
    name: string,
    type = 'image/png',
    field = 'file',
  ) => {
    const form = new FormData()
    form.append(field, new File([content], name, { type }))
    // Building a `Request` encodes the form. Its content type contains the generated boundary, so
    // header and body must come from the same object.
    const request = new Request('http://localhost/', { method: 'POST', body: form })
    const reply = await app.inject({
      method: 'POST',
      url: '/api/file/group_chat/upload',
      headers: { authorization, 'content-type': request.headers.get('content-type')! },
      payload: Buffer.from(await request.arrayBuffer()),
    })
    // Merges the status into the JSON reply, so that one assertion can cover both.
    return { status: reply.statusCode, ...reply.json() }
  }
  // Only the path is requested, so the host in the URL has no effect here.
  const get = (url: string, headers = {}) => app.inject({ url: new URL(url).pathname, headers })
  return { app, store, authorization, upload, get }
}

test('stores an uploaded image, creates a thumbnail and supports range requests', async () => {
  const { upload, get } = await signIn()
  // The name contains a path, an emoji and an upper-case extension. Only the extension may reach
  // the URL, in lower case, which the pattern below checks.
  const { status, file_url, thumbnail_url, size } = await upload(new Uint8Array(testImage), '../Beach 🏖.PNG')
  expect([status, size]).toEqual([200, testImage.length])
  expect(file_url).toMatch(/^http:\/\/localhost(:\d+)?\/files\/\w{32}\.png$/)

  const fullResponse = await get(file_url)
  expect(fullResponse.rawPayload).toEqual(testImage)
  expect(fullResponse.headers).toMatchObject({
    'content-type': 'image/png',
    'access-control-allow-origin': '*',
  })
  expect((await get(thumbnail_url)).headers['content-type']).toBe('image/jpeg')

  // HTTP ranges include their last byte but `subarray` excludes its end, so `bytes=0-9` matches
  // `subarray(0, 10)`. `bytes=-4` means the last four bytes.
  for (const [range, start, end] of [
    ['bytes=0-9', 0, 10],
    ['bytes=-4', -4, undefined],
    ['bytes=10-', 10, undefined],
  ] as const) {
    const partialResponse = await get(file_url, { range })
    expect([partialResponse.statusCode, partialResponse.rawPayload]).toEqual([
      206,
      testImage.subarray(start, end),
    ])
  }
  // A range that starts after the end of the file can't be satisfied.
  expect((await get(file_url, { range: 'bytes=99999999-' })).statusCode).toBe(416)
})

test('thumbnails are upright on a white background, and those of long screenshots stay wide enough', async () => {
  const { upload, get } = await signIn()
  // Decodes the thumbnail to raw pixels. A JPEG has three channels, so the last three bytes are
  // the red, green and blue of the bottom right pixel.
  const sizeAndLastPixel = async (image: Uint8Array, name: string, type: string) => {
    const { thumbnail_url } = await upload(new Uint8Array(image), name, type)
    const thumbnail = sharp((await get(thumbnail_url)).rawPayload)
    const { data, info } = await thumbnail.raw().toBuffer({ resolveWithObject: true })
    return [info.width, info.height, ...data.subarray(-3)]
  }
  const transparentImage = readFileSync(new URL('../../e2e/pictures/see-through.avif', import.meta.url))
  expect(await sizeAndLastPixel(transparentImage, 'a.avif', 'image/avif')).toEqual([40, 20, 255, 255, 255])
  const longScreenshot = await emptyImage(480, 4000).png().toBuffer()
  // Both sides are halved, from 480 × 4000 to 240 × 2000. Fitting the height into the 480 pixels
  // of the next case would leave a strip about 58 pixels wide.
  expect(await sizeAndLastPixel(longScreenshot, 'b.png', 'image/png')).toEqual([240, 2000, 255, 255, 255])
  // Orientation 6 means that viewers turn the image by 90 degrees, so 960 × 480 is seen as 480 ×
  // 960 and shrinks to 240 × 480. The pixel is black because JPEG has no transparency: it was lost
  // before the upload.
  const turnedPhoto = await emptyImage(960, 480).withMetadata({ orientation: 6 }).jpeg().toBuffer()
  expect(await sizeAndLastPixel(turnedPhoto, 'c.jpg', 'image/jpeg')).toEqual([240, 480, 0, 0, 0])
})

test('creates thumbnails for all image formats except SVG, and not for images with too many pixels', async () => {
  const { upload } = await signIn()
  const image = emptyImage(30, 20)
  const photo = await image.jpeg().toBuffer()
  // The second JPEG makes `countJpegPixels` skip a segment by its length and then move on byte by
  // byte until it finds a real marker.
  for (const [bytes, type] of [
    [photo, 'image/jpeg'],
    // JPEG with metadata before the image, followed by stray bytes.
    [
      Buffer.concat([photo.subarray(0, 2), Buffer.from('ffe10006010203040000ff', 'hex'), photo.subarray(2)]),
      'image/jpeg',
    ],
    [await image.webp().toBuffer(), 'image/webp'],
    [Buffer.from('R0lGODlhAQABAIAAAAAAAP///yH5BAAAAAAALAAAAAABAAEAAAIBRAA7', 'base64'), 'image/gif'],
    [blackPng(100), 'image/png'],
  ] as const) {
    expect((await upload(new Uint8Array(bytes), 'a', type)).thumbnail_url).toEqual(expect.any(String))
  }
  // 8001 × 8001 is 64,016,001 pixels. The upload still succeeds; only the thumbnail is missing.
  expect(await upload(blackPng(8001), 'a.png')).toMatchObject({ status: 200, thumbnail_url: null })
  // A WebP image whose header claims a size of one pixel.
  const webp = Buffer.from(
    'UklGRi4AAABXRUJQVlA4WAoAAAAAAAAAAAAAAAAAVlA4TBAAAAAvf/6fD4iICAAAAAAAAAAA',
    'base64',
  )
  // `countWebpPixels` takes the maximum over the chunks, so the small size in the header can't
  // hide a larger frame.
  expect(await upload(new Uint8Array(webp), 'a.webp', 'image/webp')).toMatchObject({ thumbnail_url: null })
  const svg = Buffer.from('<svg xmlns="http://www.w3.org/2000/svg" width="30" height="20"/>')
  // The SVG is sent as `image/png`, the default of `upload`, so the declared type alone would not
  // rule it out.
  expect(await upload(new Uint8Array(svg), 'a.png')).toMatchObject({ thumbnail_url: null })
})

test('creates thumbnails for large animations only', async () => {
  const { upload } = await signIn()
  const gif = Buffer.from(
    'R0lGODlhKAAeAPAAAP8AAAAAACH5BAAAAAAAIf8LTkVUU0NBUEUyLjADAQAAACwAAAAAKAAeAAACIYSPqcvtD6OctNqLs968+w+G4kiW5omm6sq27gvH8kxzBQAh+QQAAAAAACwAAAAAKAAeAIAAAP8AAAACIYSPqcvtD6OctNqLs968+w+G4kiW5omm6sq27gvH8kxzBQA7',
    'base64',
  )
  const webp = Buffer.from(
    'UklGRoQAAABXRUJQVlA4WAoAAAACAAAAJwAAHQAAQU5JTQYAAAD/////AABBTk1GKAAAAAAAAAAAACcAAB0AAGQAAAJWUDhMDwAAAC8nQAcABxD9j/4HIqL/AQBBTk1GKAAAAAAAAAAAACcAAB0AAGQAAABWUDhMDwAAAC8nQAcABxDR//4HIqL/AQA=',
    'base64',
  )
  // The PNG counts as animated because `isAnimated` looks for `acTL` before the image data,
  // whatever that chunk contains. The last case appends five million zero bytes to the same GIF,
  // so that only the file size differs from the first case.
  for (const [image, type, thumbnail] of [
    [gif, 'image/gif', null],
    [webp, 'image/webp', null],
    [blackPng(100, ['acTL', Buffer.alloc(8)]), 'image/png', null],
    [Buffer.concat([gif, Buffer.alloc(5_000_000)]), 'image/gif', expect.any(String)],
  ] as const) {
    expect((await upload(new Uint8Array(image), 'a', type)).thumbnail_url).toEqual(thumbnail)
  }
})

/**
 * Returns a sharp pipeline without an output format, so callers pick the encoding. It's defined
 * after the tests that use it, which works because their bodies run once the module has loaded.
 */
const emptyImage = (width: number, height: number) =>
  sharp({ create: { width, height, channels: 4, background: 'transparent' } })

/** Creates a PNG of `side` × `side` pixels that is only a few kilobytes in size. */
function blackPng(side: number, ...extraChunks: [string, Buffer][]): Uint8Array<ArrayBuffer> {
  // A PNG chunk is the length, the type, the content and a checksum. The length counts the content
  // only, while the checksum covers the type as well.
  const chunk = (name: string, content: Buffer) => {
    const typeAndContent = Buffer.concat([Buffer.from(name), content])
    return [uint32Bytes(content.length), typeAndContent, uint32Bytes(crc32(typeAndContent))]
  }
  // PNG numbers are big-endian. The typed array uses the machine's byte order, so on a
  // little-endian machine `swap32` turns 100 from 64 00 00 00 into 00 00 00 64.
  const uint32Bytes = (...values: number[]) => Buffer.from(Uint32Array.from(values).buffer).swap32()
  // Each pixel takes one bit, and each row starts with a filter byte. With a side of 100 that is
  // 13 + 1 bytes for each of 100 rows, 1400 in total. The zeros mean black and compress very well.
  const rows = Buffer.alloc((Math.ceil(side / 8) + 1) * side)
  return new Uint8Array(
    Buffer.concat([
      Buffer.from('89504e470d0a1a0a', 'hex'),
      ...chunk('IHDR', Buffer.concat([uint32Bytes(side, side), Buffer.from([1, 0, 0, 0, 0])])),
      ...extraChunks.flatMap(([name, content]) => chunk(name, content)),
      ...chunk('IDAT', deflateSync(rows)),
      ...chunk('IEND', Buffer.alloc(0)),
    ]),
  )
}

test.each([
  ['resetting the password', { email: 'ana@zorvi.test', new_password: 'another-1' }, 200],
  ['deleting the account', undefined, 401],
])('rejects an upload that was started before %s', async (_, change, expectedSignInStatus) => {
  const { app, authorization } = await signIn()
  const post = (url: string, payload: object) => app.inject({ method: 'POST', url, payload })
  // Without `change` the account is deleted. Otherwise the password is reset with a code that is
  // requested first and then read from the development route.
  const changeAccount = async () => {
    if (!change) return app.inject({ method: 'DELETE', url: '/api/auth/me', headers: { authorization } })
    await post('/api/validation/code/send', { email: change.email, is_registry: false })
    const query = { email: change.email }
    const { code } = (await app.inject({ url: '/dev/verification-code', query })).json()
    return post('/api/auth/update_password', { ...change, verification_code: code })
  }
  // The form is written by hand so that it can be sent in pieces. The account changes between two
  // parts of the image, when the upload has begun but can't finish yet.
  async function* uploadSlowly() {
    const partHeaders =
      'Content-Disposition: form-data; name="file"; filename="a.png"\r\nContent-Type: image/png'
    yield Buffer.from(`--x\r\n${partHeaders}\r\n\r\n`)
    yield testImage.subarray(0, 1000)
    expect((await changeAccount()).statusCode).toBe(200)
    yield Buffer.concat([testImage.subarray(1000), Buffer.from('\r\n--x--\r\n')])
  }
  const upload = await app.inject({
    method: 'POST',
    url: '/api/auth/update_user_avatar',
    headers: { authorization, 'content-type': 'multipart/form-data; boundary=x' },
    payload: Readable.from(uploadSlowly()),
  })
  // After a deletion, `Files.add` no longer finds the owner. After a password reset the account
  // still exists, so the avatar route has to check the sign-in again once the file is stored.
  expect(upload.statusCode).toBe(401)
  const login = { email: 'ana@zorvi.test', password: 'another-1' }
  expect((await post('/api/auth/token_by_email', login)).statusCode).toBe(expectedSignInStatus)
})

test('deleting an account keeps an image that a group uses as the assistant’s avatar', async () => {
  const { app, store, authorization, upload, get } = await signIn()
  const [groupAvatar, otherImage] = [
    await upload(new Uint8Array(testImage), 'a.png'),
    await upload(new Uint8Array(testImage), 'b.png'),
  ]
  const groups = store.collection<Group>('groups')
  // Relies on a new store already having a group after `createApp`.
  const { id, imId: third_chat_group_id } = groups.all()[0]!
  // URLs with a foreign host must be replaced, because every member's phone loads the image.
  const img_url = groupAvatar.file_url.replace(/^.*(?=\/files\/)/, 'https://elsewhere.test')
  const payload = { third_chat_group_id, img_url }
  const headers = { authorization }
  const url = '/api/group_chat/update_zorvi_nickname_and_img'
  expect((await app.inject({ method: 'POST', url, payload, headers })).statusCode).toBe(200)
  // The foreign host is gone again: the group has the URL that the upload returned.
  expect(groups.get(id)!.assistant.avatarUrl).toBe(groupAvatar.file_url)
  await app.inject({ method: 'DELETE', url: '/api/auth/me', headers })
  // `removeUser` skips files whose id occurs in a URL that is still in use. The second image is
  // referred to by nothing, so it is deleted.
  expect((await get(groupAvatar.file_url)).statusCode).toBe(200)
  expect((await get(otherImage.file_url)).statusCode).toBe(404)
})

test('stores damaged images without a thumbnail, and never serves an upload as a script, page or SVG', async () => {
  const { upload, get, app } = await signIn()
  const bytes = (text: string) => new TextEncoder().encode(text)

  expect(await upload(bytes('no picture'), 'a.png')).toMatchObject({ status: 200, thumbnail_url: null })
  // Unlike damaged content, empty content is refused, and `Files.add` removes what it had written.
  expect(await upload(bytes(''), 'a.png')).toMatchObject({ status: 400, detail: 'This file is empty.' })
  expect(await upload(bytes('x'), 'a.png', 'image/png', 'other')).toMatchObject({ status: 400 })

  // Browsers could run or apply these types, so they must come back as plain bytes, with sniffing
  // turned off.
  for (const type of ['text/javascript', 'application/ecmascript', 'text/css', 'image/svg+xml']) {
    const { headers } = await get((await upload(bytes('steal()'), 'a.js', type)).file_url)
    expect(headers).toMatchObject({
      'content-type': 'application/octet-stream',
      'x-content-type-options': 'nosniff',
    })
  }
  const page = await upload(bytes('<script>steal()</script>'), 'a.html', 'text/html')
  const { headers } = await get(page.file_url)
  expect(headers['content-disposition']).toMatch(/^attachment/)
  expect(headers['content-security-policy']).toMatch(/^sandbox/)
  // The slash is encoded because `new URL` would resolve a plain `../` before the request is sent.
  expect((await get('http://localhost/files/..%2Fstate.jsonl')).statusCode).toBe(404)
  expect((await app.inject({ method: 'POST', url: '/api/file/group_chat/upload' })).statusCode).toBe(401)
})

test.each([
  [
    'that is cut off',
    '; boundary=x',
    '--x\r\nContent-Disposition: form-data; name="file"; filename="a"\r\n\r\nabc',
  ],
  ['without a valid part', '; boundary=x', 'abc'],
  ['without a boundary', '', 'abc'],
])('rejects a form %s', async (_, boundary, payload) => {
  // A broken form must give a client error. `readFilePart` turns errors without a status code into
  // a 400, and `limitSize` does so for a file that breaks off while it is being stored.
  const { app, authorization } = await signIn()
  const headers = { authorization, 'content-type': `multipart/form-data${boundary}` }
  const reply = await app.inject({ method: 'POST', url: '/api/file/group_chat/upload', headers, payload })
  expect(reply.statusCode).toBe(400)
})

test('deletes partial uploads after a restart, and keeps all other files', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'zorvi-'))
  // Each call opens a new store and app on the same folder, which stands for a restart.
  const start = () => signIn(new Store(join(folder, 'state')), folder)
  const file = new Uint8Array(testImage)
  const { file_url } = await (await start()).upload(file, 'a.png')
  // The name has the form of a file id but no record, which is how `openFolder` recognizes a
  // partial upload.
  writeFileSync(join(folder, 'files', 'a'.repeat(32)), 'half')
  const { get, upload } = await start()
  expect((await get(file_url)).rawPayload).toEqual(testImage)
  await upload(file, 'b.png')
  // Two images with their thumbnails.
  expect(readdirSync(join(folder, 'files'))).toHaveLength(4)
})

test('provides an upload URL that works once, at the origin of the page', async () => {
  const { app, authorization, get } = await signIn()
  const origin = 'https://localhost:8443'
  const post = async (url: string, payload: object) =>
    (await app.inject({ method: 'POST', url, payload, headers: { authorization, origin } })).json()
  const files = [{ file_uid: 'a', filename: 'voice.json', content_type: 'application/json' }]
  const { items } = await post('/api/file/presigned-url', { files })

  // The first 16 bytes of the token are the initialization vector and the rest is the encrypted
  // JSON. The key is the SHA-256 hash of the passphrase that `signIn` gives to the app.
  const token = Buffer.from(items[0].encrypted_token, 'base64')
  const key = createHash('sha256').update('secret').digest()
  const decipher = createDecipheriv('aes-256-cbc', key, token.subarray(0, 16))
  const target = JSON.parse(decipher.update(token.subarray(16), undefined, 'utf8') + decipher.final('utf8'))
  expect(target.upload_url).toMatch(`${origin}/files/put/`)
  // The body is deliberately incomplete JSON sent with a JSON content type. It must be stored byte
  // for byte, so parsing it on the way in would break this test.
  const put = () =>
    app.inject({
      method: 'PUT',
      url: new URL(target.upload_url).pathname,
      headers: { 'content-type': 'application/json' },
      payload: Buffer.from('{"x":'),
    })

  // The order matters: the file URL is known before the file exists, the first PUT fills it, and
  // the second is refused without changing the content.
  expect((await get(target.file_url)).statusCode).toBe(404)
  expect((await put()).statusCode).toBe(200)
  expect((await put()).statusCode).toBe(403)
  expect((await get(target.file_url)).body).toBe('{"x":')

  const metadata = { file_title: 'voice', mime_type: 'application/json', size: 5 }
  expect(
    await post('/api/file/process/chat', {
      files: [target.file_url, 'https://elsewhere.test/a'].map((file_url) => ({ ...metadata, file_url })),
    }),
  ).toEqual([
    { file_url: target.file_url, doc_id: expect.any(String) },
    { file_url: 'https://elsewhere.test/a', doc_id: null },
  ])
})
