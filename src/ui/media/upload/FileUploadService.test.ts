/*
 * Runs FileUploadService against a fake back end and a mocked putFile, with tokens that are really
 * encrypted, so decryption is tested too. The fake handlers record what was uploaded and
 * registered in two variables, which are reset before each test.
 */
import { createCipheriv, createHash, randomBytes } from 'node:crypto'
import { beforeEach, expect, test, vi } from 'vitest'
import { fakeBackend } from '../../../core/testing/fakeBackend'
import { getPresignedUrls, registerFiles } from '../../../model/message/fileEndpoints'
import { putFile } from '../../../platform/files/putFile'
import { serverClock } from '../../../platform/serverClock'
import { CommonUploadModel } from './CommonUploadModel'
import { FileUploadService, TokenExpiredException } from './FileUploadService'

// Vitest hoists this above the imports, so the service gets the mock as well.
vi.mock('../../../platform/files/putFile', () => ({ putFile: vi.fn() }))

/**
 * Builds a token as the service expects it: a random 16-byte IV followed by the AES-256-CBC
 * ciphertext, all in base64. The key is the SHA-256 hash of the passphrase, which must match the
 * one given to the service.
 */
function encrypt(target: object): string {
  const iv = randomBytes(16)
  const cipher = createCipheriv('aes-256-cbc', createHash('sha256').update('secret').digest(), iv)
  return Buffer.concat([iv, cipher.update(JSON.stringify(target)), cipher.final()]).toString('base64')
}

interface RequestedFile {
  file_uid: string
  filename: string
}

let registeredUrls: string[]
let uploadUrls: string[]

beforeEach(() => {
  registeredUrls = []
  uploadUrls = []
  // Resolves with an HTTP status instead of throwing, so a file with "bad" in its name fails by
  // its 403 alone.
  vi.mocked(putFile).mockImplementation(async (url) => {
    uploadUrls.push(url)
    return url.includes('bad') ? 403 : 200
  })
  fakeBackend(
    [
      getPresignedUrls,
      ({ files }) => ({
        items: files
          .map(({ file_uid, filename }: RequestedFile) => {
            // The URLs contain the file name, which shows any mix-up between files. The list is
            // reversed below, so matching by position instead of file_uid would fail.
            const target = { upload_url: `https://put/${filename}`, file_url: `https://get/${filename}` }
            return { file_uid, encrypted_token: encrypt(target) }
          })
          .reverse(),
      }),
    ],
    [
      registerFiles,
      ({ files }) => {
        registeredUrls = files.map((file: { file_url: string }) => file.file_url)
        return []
      },
    ],
  )
})

const createFiles = (...names: string[]) =>
  names.map((name) => new CommonUploadModel(new Blob(['x']), 'image/png', name, `local:1/${name}`))

test('uploads each file to its own URL, even if the back end returns them in another order', async () => {
  const uploaded = await new FileUploadService('secret').uploadFiles(createFiles('a.png', 'b.png'))
  expect(uploaded.map((file) => file.fileUrl)).toEqual(['https://get/a.png', 'https://get/b.png'])
  // Registration follows the back end's reversed order, whereas the returned files keep the
  // caller's order.
  expect(registeredUrls).toEqual(['https://get/b.png', 'https://get/a.png'])
})

test('a failed upload rejects the call, but the other files are registered and get their URLs', async () => {
  const [good, bad] = createFiles('good.png', 'bad.png')
  await expect(new FileUploadService('secret').uploadFiles([good!, bad!])).rejects.toThrow('bad.png')
  // The caller's own objects are updated, so the successful file can be read even though the call
  // rejects.
  expect([good!.fileUrl, bad!.fileUrl]).toEqual(['https://get/good.png', undefined])
  expect(registeredUrls).toEqual(['https://get/good.png'])
})

test('rejects an empty list, a missing passphrase and an expired upload URL', async () => {
  const service = new FileUploadService('secret')
  await expect(service.uploadFiles([])).rejects.toThrow('File list cannot be empty.')
  await expect(new FileUploadService('').uploadFiles(createFiles('a.png'))).rejects.toThrow(
    'VITE_UPLOAD_PASSPHRASE',
  )

  // In seconds, like expires_at, whereas the clock offset is in milliseconds.
  const now = Date.now() / 1000
  await expect(service.decryptToken(encrypt({ expires_at: now - 1 }))).rejects.toThrow(TokenExpiredException)
  // A token without an expiry time is accepted.
  for (const expires_at of [now + 60, null, undefined]) await service.decryptToken(encrypt({ expires_at }))
  // Still valid by the back end's clock, which is 15 minutes behind
  serverClock.offsetMs = -15 * 60_000
  // Expired 600 seconds ago by the local clock, but the server's is 900 seconds behind, which
  // leaves 300.
  await service.decryptToken(encrypt({ expires_at: now - 600 }))
  // The clock is shared by the whole module, so the offset must not leak into other tests.
  serverClock.offsetMs = 0
  // The rejected calls failed before anything was uploaded.
  expect(uploadUrls).toEqual([])
})
