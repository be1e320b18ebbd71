import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { locator } from '../../../core/ServiceLocator'
import { StorageService } from '../../../core/StorageService'
import { localFiles } from '../../../platform/files/localFiles'
import { KeyValueStore } from '../../../platform/storage/KeyValueStore'
import { ImageUploadUtilGroupChat } from './ImageUploadUtilGroupChat'
import { type UploadIsolateData, uploadIsolateEntryPoint } from './uploadIsolateEntryPoint'

beforeEach(() => {
  vi.stubGlobal('location', { origin: 'https://zorvi.test' })
  locator.put(StorageService, () => new StorageService(new KeyValueStore()))
})
afterEach(() => vi.unstubAllGlobals())

const pick = (name: string) => localFiles.add(new Blob(['x']), name)

/** One file on its way, and the browser's requests for it. */
function send() {
  const requests: FakeRequest[] = []
  class FakeRequest {
    upload = { onprogress: () => {}, onload: () => {} }
    status = 0
    responseText = ''
    onload = () => {}
    onloadend = () => {}
    onabort = () => {}
    open() {}
    send = () => void requests.push(this)
    abort() {
      this.onabort()
      this.onloadend()
    }
    answer(status: number, text: string) {
      Object.assign(this, { status, responseText: text })
      this.onload()
      this.onloadend()
    }
  }
  vi.stubGlobal('XMLHttpRequest', FakeRequest)
  const data: UploadIsolateData = { file: new File(['x'], 'a.png'), uploadUrl: '/', headers: {} }
  return { outcome: uploadIsolateEntryPoint(data), requests }
}

/** Uploads that write down what is sent; "bad" files are refused as often as they come. */
function start() {
  const sent: string[] = []
  const told: unknown[] = []
  let inFlight = 0
  const upload = new ImageUploadUtilGroupChat(async ({ file, headers }) => {
    expect([++inFlight, headers]).toEqual([1, { Authorization: 'Bearer ' }])
    sent.push(`${file.name} ${file.type}`)
    await Promise.resolve()
    inFlight--
    if (file.name.startsWith('bad')) return { success: false, error: 'HTTP 500: no' }
    return { success: true, fileUrl: `https://files/${file.name}` }
  })
  const listeners = [
    ({ path, message }: { path: string; message: string }) => told.push([path, message]),
    ({ path, fileUrl, thumbnailUrl }: { path: string; fileUrl: string; thumbnailUrl: string }) =>
      told.push([path, fileUrl, thumbnailUrl]),
  ] as const
  return { upload, sent, told, listeners }
}

test('uploads one by one; a file that fails waits behind the others and is given up after four tries', async () => {
  const { upload, sent, told, listeners } = start()
  const [a, bad, c] = [pick('a.png'), pick('bad.xyz'), pick('c.jpg')]
  const batch = upload.uploadMultipleFiles([a, bad, c], ...listeners)
  await upload.uploadMultipleFiles([pick('late.png')], ...listeners)
  await batch

  expect(sent).toEqual([
    'a.png image/png',
    'bad.xyz application/octet-stream',
    'c.jpg image/jpeg',
    ...Array(3).fill('bad.xyz application/octet-stream'),
  ])
  expect(told).toEqual([
    ['', 'Another sequential upload is already in progress'],
    [a, 'https://files/a.png', ''],
    [c, 'https://files/c.jpg', ''],
    [bad, 'HTTP 500: no'],
  ])
})

test('the next batch may begin when the last file has been heard of', async () => {
  const { upload, told, listeners } = start()
  const second = pick('b.png')
  await upload.uploadMultipleFiles([pick('a.png')], listeners[0], () => {
    void upload.uploadMultipleFiles([second], ...listeners)
  })
  await vi.waitFor(() => expect(told).toEqual([[second, 'https://files/b.png', '']]))
})

test('nobody waits for a file that is not wanted any more', async () => {
  const { told, listeners } = start()
  const sent: string[] = []
  const upload = new ImageUploadUtilGroupChat(({ file }, signal) => {
    sent.push(file.name)
    if (file.name === 'small.png') return Promise.resolve({ success: true, fileUrl: 'https://files/small' })
    return new Promise((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)))
  })
  const [huge, other, small] = [pick('huge.png'), pick('other.png'), pick('small.png')]
  const batch = upload.uploadMultipleFiles([huge, other, small], ...listeners)
  await vi.waitFor(() => expect(sent).toEqual(['huge.png']))
  upload.cancel(other)
  upload.cancel(huge)
  await batch

  expect(sent).toEqual(['huge.png', 'small.png'])
  expect(told).toContainEqual([small, 'https://files/small', ''])
})

test('a file that is gone fails without being sent', async () => {
  const { upload, sent, told, listeners } = start()
  await upload.uploadSingleFile('local:gone/a.png', ...listeners)
  expect([sent, told]).toEqual([[], [['local:gone/a.png', 'File not found: local:gone/a.png']]])
})

test.each([
  [200, '{"file_url":"u","thumbnail_url":null,"size":3}', { success: true, fileUrl: 'u', size: 3 }],
  [200, '{"size":"3"}', { success: false, error: expect.stringContaining('size') }],
  [200, '[]', { success: false, status: 200 }],
  [200, '<html>', { success: false, status: undefined }],
  [201, '{"file_url":"u"}', { success: false, error: 'HTTP 201: {"file_url":"u"}' }],
])('reads the answer %d %s', async (status, body, expected) => {
  const { outcome, requests } = send()
  requests[0]!.answer(status, body)
  expect(await outcome).toMatchObject(expected)
})

test('a file goes up anew when nothing of it moves, after twice as long each time, and not for ever', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)
  const { outcome, requests } = send()
  for (const [tries, silence] of [60, 120, 240].entries()) {
    await pass(silence)
    expect(requests).toHaveLength(tries + 1)
    await pass(1)
    expect(requests).toHaveLength(tries + 2)
  }
  await pass(500)
  expect(await outcome).toEqual({ success: false, error: 'Nothing moves' })

  const next = send()
  await pass(59)
  next.requests[0]!.upload.onprogress()
  await pass(118)
  next.requests[0]!.upload.onload()
  await pass(3600)
  next.requests[0]!.answer(200, '{"file_url":"u"}')
  expect([await next.outcome, next.requests.length]).toMatchObject([{ success: true, fileUrl: 'u' }, 1])
})
