import multipart from '@fastify/multipart'
import type { FastifyRequest } from 'fastify'
import { formUploadEndpoint } from '../../src/model/message/fileEndpoints'
import type { Backend } from '../Backend'
import { HttpError } from '../HttpError'
import { maxFileBytes } from './Files'

/** Uploads of avatars and chat files as multipart forms. */
export function formUploadRoutes(backend: Backend): void {
  backend.app.register(async (app) => {
    await app.register(multipart, { limits: { files: 1, parts: 1, fileSize: maxFileBytes + 1 } })

    app.post('/api/auth/update_user_avatar', async (request) => {
      const { id: ownerId } = backend.requireUser(request)
      const part = await readFilePart(request)
      if (part?.fieldname !== 'file' || !part.mimetype.startsWith('image/')) {
        throw new HttpError(400, 'Send the image in the form field "file".')
      }
      const file = await backend.files.add(part.file, {
        name: sanitizeFileName(part.filename),
        type: sanitizeMimeType(part.mimetype),
        ownerId,
      })
      const avatarUrl = backend.originOf(request) + backend.files.pathOf(file)
      // Load the account again, because it may have changed or been signed out during the upload.
      backend.accounts.save({ ...backend.requireUser(request), avatarUrl })
      return { success: true, avatar_url: avatarUrl }
    })

    app.post(formUploadEndpoint.path, async (request) => {
      const { id: ownerId } = backend.requireUser(request)
      const part = await readFilePart(request)
      if (part?.fieldname !== 'file') throw new HttpError(400, 'Send the file in the form field "file".')
      const file = await backend.files.add(part.file, {
        name: sanitizeFileName(part.filename),
        type: sanitizeMimeType(part.mimetype),
        ownerId,
      })
      const thumbnail = file.thumbnailId && backend.files.get(file.thumbnailId)
      return {
        file_url: backend.originOf(request) + backend.files.pathOf(file),
        thumbnail_url: thumbnail ? backend.originOf(request) + backend.files.pathOf(thumbnail) : null,
        size: file.size,
        content: null,
      }
    })
  })
}

/** The first part of the form, if it is a file. */
const readFilePart = (request: FastifyRequest) =>
  request.file().catch((error) => {
    throw error.statusCode ? error : new HttpError(400, 'This form can’t be read.')
  })

/** Forms may omit the file name. Converting it to bytes and back repairs a character that `slice` cut in half. */
export const sanitizeFileName = (name = ''): string =>
  Buffer.from(name.replace(/[/\\\p{Cc}]/gu, '_').slice(-200)).toString() || 'file'

export const sanitizeMimeType = (type: string): string =>
  /^[\w.+-]+\/[\w.+-]+$/.test(type) ? type.toLowerCase() : 'application/octet-stream'
