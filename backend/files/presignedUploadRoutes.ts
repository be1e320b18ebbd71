import { createCipheriv, createHash, randomBytes } from 'node:crypto'
import type { Readable } from 'node:stream'
import { getPresignedUrls } from '../../src/model/message/fileEndpoints'
import type { Backend } from '../Backend'
import { HttpError } from '../HttpError'
import { serve } from '../serve'
import type { NewFile } from './Files'
import { sanitizeFileName, sanitizeMimeType } from './formUploadRoutes'

const uploadTtlSeconds = 15 * 60

const maxFiles = 50

/**
 * Two-step upload, as with the product's cloud storage: the app gets an encrypted URL for each file and sends the
 * content there. The URL needs no sign-in and works once.
 */
export function presignedUploadRoutes(backend: Backend): void {
  const { app, files } = backend
  const pendingUploads = new Map<string, NewFile & { expiresAt: number }>()

  serve(backend, getPresignedUrls, ({ files: requestedFiles }, { id: ownerId }, { request }) => {
    if (requestedFiles.length < 1 || requestedFiles.length > maxFiles)
      throw new HttpError(400, 'Send 1 to 50 files.')
    const passphrase = backend.settings.uploadPassphrase
    if (!passphrase)
      throw new HttpError(503, 'Uploads need VITE_UPLOAD_PASSPHRASE to be set, here and in the app.')
    // Browsers refuse uploads to another origin than the page's.
    const pageOrigin = request.headers.origin ?? backend.originOf(request)
    const now = Math.floor(Date.now() / 1000)
    const expiresAt = now + uploadTtlSeconds
    for (const [id, file] of pendingUploads) if (file.expiresAt < now) pendingUploads.delete(id)
    const items = requestedFiles.map(({ file_uid, filename, content_type }) => {
      const id = files.newId()
      const file = { name: sanitizeFileName(filename), type: sanitizeMimeType(content_type), ownerId }
      pendingUploads.set(id, { ...file, expiresAt })
      const uploadTarget = {
        upload_url: `${pageOrigin}/files/put/${id}`,
        file_url: backend.originOf(request) + files.pathOf({ id, name: file.name }),
        expires_at: expiresAt,
      }
      return { file_uid, encrypted_token: encrypt(JSON.stringify(uploadTarget), passphrase) }
    })
    return { items }
  })

  app.register(async (storageApp) => {
    // Pass the body on as a stream, whatever its content type.
    storageApp.removeAllContentTypeParsers()
    storageApp.addContentTypeParser('*', (_request, payload, done) => done(null, payload))

    storageApp.put<{ Params: { id: string }; Body: Readable | undefined }>(
      '/files/put/:id',
      async ({ params: { id }, body }, reply) => {
        const file = pendingUploads.get(id)
        pendingUploads.delete(id)
        if (!file || file.expiresAt < Date.now() / 1000) {
          throw new HttpError(403, 'This upload link is invalid or has expired.')
        }
        if (!body) throw new HttpError(400, 'This file is empty.')
        const { name, type, ownerId } = file
        await files.add(body, { name, type, ownerId }, id)
        await backend.store.flushed()
        return reply.send()
      },
    )
  })
}

function encrypt(text: string, passphrase: string): string {
  const key = createHash('sha256').update(passphrase).digest()
  const iv = randomBytes(16)
  const cipher = createCipheriv('aes-256-cbc', key, iv)
  return Buffer.concat([iv, cipher.update(text), cipher.final()]).toString('base64')
}
