import { createCipheriv, createHash, randomBytes } from 'node:crypto'
import { beforeEach, expect, test, vi } from 'vitest'
import { fakeBackend } from '../../../core/testing/fakeBackend'
import { getPresignedUrls, registerFiles } from '../../../model/message/fileCalls'
import { uploadFile } from '../../../platform/files/uploadFile'
import { serverClock } from '../../../platform/serverClock'
import { CommonUploadModel } from './CommonUploadModel'
import { FileUploadService, TokenExpiredException } from './FileUploadService'

vi.mock('../../../platform/files/uploadFile', () => ({ uploadFile: vi.fn() }))

function encipher(target: object): string {
  const iv = randomBytes(16)
  const cipher = createCipheriv('aes-256-cbc', createHash('sha256').update('secret').digest(), iv)
  return Buffer.concat([iv, cipher.update(JSON.stringify(target)), cipher.final()]).toString('base64')
}

interface Wanted {
  file_uid: string
  filename: string
}

let registered: string[]
let put: string[]

beforeEach(() => {
  registered = []
  put = []
  vi.mocked(uploadFile).mockImplementation(async (url) => {
    put.push(url)
    return url.includes('bad') ? 403 : 200
  })
  fakeBackend(
    [
      getPresignedUrls,
      ({ files }) => ({
        items: files
          .map(({ file_uid, filename }: Wanted) => {
            const target = { upload_url: `https://put/${filename}`, file_url: `https://get/${filename}` }
            return { file_uid, encrypted_token: encipher(target) }
          })
          .reverse(),
      }),
    ],
    [
      registerFiles,
      ({ files }) => {
        registered = files.map((file: { file_url: string }) => file.file_url)
        return []
      },
    ],
  )
})

const files = (...names: string[]) =>
  names.map((name) => new CommonUploadModel(new Blob(['x']), 'image/png', name, `local:1/${name}`))

test('stores every file at the address that was meant for it', async () => {
  const done = await new FileUploadService('secret').uploadFiles(files('a.png', 'b.png'))
  expect(done.map((file) => file.fileUrl)).toEqual(['https://get/a.png', 'https://get/b.png'])
  expect(registered).toEqual(['https://get/b.png', 'https://get/a.png'])
})

test('a file that could not be stored has no address, is not registered, and fails the call', async () => {
  const [good, bad] = files('good.png', 'bad.png')
  await expect(new FileUploadService('secret').uploadFiles([good!, bad!])).rejects.toThrow('bad.png')
  expect([good!.fileUrl, bad!.fileUrl]).toEqual(['https://get/good.png', undefined])
  expect(registered).toEqual(['https://get/good.png'])
})

test('refuses an empty list, a missing passphrase and an address that has run out', async () => {
  const service = new FileUploadService('secret')
  await expect(service.uploadFiles([])).rejects.toThrow('File list cannot be empty.')
  await expect(new FileUploadService('').uploadFiles(files('a.png'))).rejects.toThrow(
    'VITE_UPLOAD_PASSPHRASE',
  )

  const now = Date.now() / 1000
  await expect(service.decryptToken(encipher({ expires_at: now - 1 }))).rejects.toThrow(TokenExpiredException)
  for (const expires_at of [now + 60, null, undefined]) await service.decryptToken(encipher({ expires_at }))
  serverClock.offsetMs = -15 * 60_000
  await service.decryptToken(encipher({ expires_at: now - 600 }))
  serverClock.offsetMs = 0
  expect(put).toEqual([])
})
