import { createCipheriv, createHash, randomBytes } from 'node:crypto'
import type { Readable } from 'node:stream'
import { getPresignedUrls } from '../../src/model/message/fileCalls'
import type { Backend } from '../Backend'
import { Refusal } from '../Refusal'
import { serve } from '../serve'
import type { NewFile } from './Files'
import { sanitizeFileName, sanitizeMimeType } from './uploadRoutes'

const uploadTtlSeconds = 15 * 60

const maxFiles = 50

/**
 * An upload in two steps, as with the product's cloud storage: the app gets an address for each file, enciphered, and
 * puts the bare bytes there. Whoever knows the address may put them, once.
 */
export function presignedUploadRoutes(backend: Backend): void {
  const { app, files } = backend
  const expected = new Map<string, NewFile & { expiresAt: number }>()

  serve(backend, getPresignedUrls, ({ files: wanted }, { id: ownerId }, { request }) => {
    if (wanted.length < 1 || wanted.length > maxFiles) throw new Refusal(400, 'Send 1 to 50 files.')
    const passphrase = backend.settings.uploadPassphrase
    if (!passphrase)
      throw new Refusal(503, 'Uploads need VITE_UPLOAD_PASSPHRASE to be set, here and in the app.')
    const now = Math.floor(Date.now() / 1000)
    const expiresAt = now + uploadTtlSeconds
    for (const [id, file] of expected) if (file.expiresAt < now) expected.delete(id)
    const items = wanted.map(({ file_uid, filename, content_type }) => {
      const id = files.newId()
      const file = { name: sanitizeFileName(filename), type: sanitizeMimeType(content_type), ownerId }
      expected.set(id, { ...file, expiresAt })
      const target = {
        upload_url: `${backend.originOf(request)}/files/put/${id}`,
        file_url: backend.originOf(request) + files.pathOf({ id, name: file.name }),
        expires_at: expiresAt,
      }
      return { file_uid, encrypted_token: encrypt(JSON.stringify(target), passphrase) }
    })
    return { items }
  })

  app.register(async (storage) => {
    // The body is the file, whatever its type.
    storage.removeAllContentTypeParsers()
    storage.addContentTypeParser('*', (_request, payload, done) => done(null, payload))

    storage.put<{ Params: { id: string }; Body: Readable | undefined }>(
      '/files/put/:id',
      async ({ params: { id }, body }, reply) => {
        const file = expected.get(id)
        expected.delete(id)
        if (!file || file.expiresAt < Date.now() / 1000) {
          throw new Refusal(403, 'This upload link is invalid or has expired.')
        }
        if (!body) throw new Refusal(400, 'This file is empty.')
        const { name, type, ownerId } = file
        await files.add(body, { name, type, ownerId }, id)
        await backend.store.flushed()
        return reply.send()
      },
    )
  })
}

function encrypt(plain: string, passphrase: string): string {
  const key = createHash('sha256').update(passphrase).digest()
  const iv = randomBytes(16)
  const cipher = createCipheriv('aes-256-cbc', key, iv)
  return Buffer.concat([iv, cipher.update(plain), cipher.final()]).toString('base64')
}
