/*
 * Tests group chat uploads at two levels. The batch tests replace the `send` function of
 * `ImageUploadUtilGroupChat`, so they cover the queue, retries, cancelling and callbacks without a
 * worker. The other tests run `uploadIsolateEntryPoint` directly against a fake `XMLHttpRequest`,
 * to cover how responses are parsed and how stalled uploads restart.
 */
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

const addFile = (name: string) => localFiles.add(new Blob(['x']), name)

/** Starts to upload a file, and returns the fake requests that this sends. */
function startUpload() {
  const requests: FakeRequest[] = []
  class FakeRequest {
    upload = { onprogress: () => {}, onload: () => {} }
    status = 0
    responseText = ''
    onload = () => {}
    onloadend = () => {}
    onabort = () => {}
    open() {}
    /**
     * An arrow function keeps `this` bound to the request. Restarts create new requests, so the
     * length of the list is the number of attempts.
     */
    send = () => void requests.push(this)
    /**
     * Fires `onabort` before `onloadend`, like a browser. The first starts the next attempt, the
     * second stops the timer of this one.
     */
    abort() {
      this.onabort()
      this.onloadend()
    }
    respond(status: number, text: string) {
      Object.assign(this, { status, responseText: text })
      this.onload()
      this.onloadend()
    }
  }
  vi.stubGlobal('XMLHttpRequest', FakeRequest)
  // Without headers, `setRequestHeader` isn't called, which the fake doesn't have.
  const data: UploadIsolateData = { file: new File(['x'], 'a.png'), uploadUrl: '/', headers: {} }
  return { outcome: uploadIsolateEntryPoint(data), requests }
}

/** Records the files that are sent and the results. Files named "bad" always fail. */
function createUploader() {
  const sent: string[] = []
  const results: unknown[] = []
  let inFlight = 0
  const upload = new ImageUploadUtilGroupChat(async ({ file, headers }) => {
    // The counter is 1 only if the previous call has finished. If this expectation throws,
    // `upload` turns the exception into a failure, so it shows up in `results`.
    expect([++inFlight, headers]).toEqual([1, { Authorization: 'Bearer ' }])
    sent.push(`${file.name} ${file.type}`)
    // Stays in flight for a moment, so that an overlapping call would be noticed.
    await Promise.resolve()
    inFlight--
    if (file.name.startsWith('bad')) return { success: false, error: 'HTTP 500: no' }
    return { success: true, fileUrl: `https://files/${file.name}` }
  })
  const listeners = [
    ({ path, message }: { path: string; message: string }) => results.push([path, message]),
    ({ path, fileUrl, thumbnailUrl }: { path: string; fileUrl: string; thumbnailUrl: string }) =>
      results.push([path, fileUrl, thumbnailUrl]),
  ] as const
  return { upload, sent, results, listeners }
}

test('uploads a batch one by one, retries failed files three times at the end, and rejects a second batch', async () => {
  const { upload, sent, results, listeners } = createUploader()
  const [a, bad, c] = [addFile('a.png'), addFile('bad.xyz'), addFile('c.jpg')]
  const batch = upload.uploadMultipleFiles([a, bad, c], ...listeners)
  // The first call sets its flag before it awaits anything, so this one is rejected at once and
  // its message comes first in `results`.
  await upload.uploadMultipleFiles([addFile('late.png')], ...listeners)
  await batch

  // The failing file is sent four times: once in its turn, and three times after the others.
  expect(sent).toEqual([
    'a.png image/png',
    'bad.xyz application/octet-stream',
    'c.jpg image/jpeg',
    ...Array(3).fill('bad.xyz application/octet-stream'),
  ])
  expect(results).toEqual([
    ['', 'Another sequential upload is already in progress'],
    [a, 'https://files/a.png', ''],
    [c, 'https://files/c.jpg', ''],
    [bad, 'HTTP 500: no'],
  ])
})

test('accepts the next batch when it calls back for the last file', async () => {
  const { upload, results, listeners } = createUploader()
  const second = addFile('b.png')
  // The flag is cleared before the last callback runs. Otherwise `results` would contain the
  // rejection of the second batch.
  await upload.uploadMultipleFiles([addFile('a.png')], listeners[0], () => {
    void upload.uploadMultipleFiles([second], ...listeners)
  })
  await vi.waitFor(() => expect(results).toEqual([[second, 'https://files/b.png', '']]))
})

test('skips cancelled files and stops the one that is uploading', async () => {
  const { results, listeners } = createUploader()
  const sent: string[] = []
  const upload = new ImageUploadUtilGroupChat(({ file }, signal) => {
    sent.push(file.name)
    if (file.name === 'small.png') return Promise.resolve({ success: true, fileUrl: 'https://files/small' })
    // Stays pending until it is cancelled, so the batch can't get past the first file by itself.
    return new Promise((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)))
  })
  const [huge, other, small] = [addFile('huge.png'), addFile('other.png'), addFile('small.png')]
  const batch = upload.uploadMultipleFiles([huge, other, small], ...listeners)
  // Cancelling `huge` before it is sent would stop it earlier, and the abort of a running request
  // wouldn't be tested.
  await vi.waitFor(() => expect(sent).toEqual(['huge.png']))
  // This file is still queued, but its signal has existed since the batch started. `upload` checks
  // it before sending.
  upload.cancel(other)
  upload.cancel(huge)
  await batch

  expect(sent).toEqual(['huge.png', 'small.png'])
  // The cancelled files are reported as failures too, so the list holds more than this entry.
  expect(results).toContainEqual([small, 'https://files/small', ''])
})

test('reports an error for a deleted file without sending a request', async () => {
  const { upload, sent, results, listeners } = createUploader()
  await upload.uploadSingleFile('local:gone/a.png', ...listeners)
  expect([sent, results]).toEqual([[], [['local:gone/a.png', 'File not found: local:gone/a.png']]])
})

// An array is an invalid answer but still an answer, so its status is kept. A web page with status
// 200 counts as no answer, so the status stays undefined. Even 201 is a failure, as only 200 is
// accepted.
test.each([
  [200, '{"file_url":"u","thumbnail_url":null,"size":3}', { success: true, fileUrl: 'u', size: 3 }],
  [200, '{"size":"3"}', { success: false, error: expect.stringContaining('size') }],
  [200, '[]', { success: false, status: 200 }],
  [200, '<html>', { success: false, status: undefined }],
  [201, '{"file_url":"u"}', { success: false, error: 'HTTP 201: {"file_url":"u"}' }],
])('parses the response %d %s as $2', async (status, body, expected) => {
  const { outcome, requests } = startUpload()
  // The request already exists, because the entry point runs synchronously up to `send`.
  requests[0]!.respond(status, body)
  expect(await outcome).toMatchObject(expected)
})

test('restarts a stalled upload three times, each after twice the timeout, and then gives up', async () => {
  // Has to come before `startUpload`, so that the stall timer is a fake one.
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const passSeconds = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)
  const { outcome, requests } = startUpload()
  for (const [retryCount, timeout] of [60, 120, 240].entries()) {
    // A restart needs more seconds than the timeout: 60 ticks change nothing, and the 61st aborts
    // the first request.
    await passSeconds(timeout)
    expect(requests).toHaveLength(retryCount + 1)
    await passSeconds(1)
    expect(requests).toHaveLength(retryCount + 2)
  }
  // The fourth attempt has the maximum timeout of 480 seconds, so it aborts at 481 and isn't
  // repeated.
  await passSeconds(500)
  expect(await outcome).toEqual({ success: false, error: 'The upload has stalled' })

  // An upload that made progress may stall for longer, and the response can take any time.
  const next = startUpload()
  await passSeconds(59)
  // Adds the 59 seconds to the limit, which becomes 60 + 59 = 119. The following 118 seconds
  // therefore don't cause a restart.
  next.requests[0]!.upload.onprogress()
  await passSeconds(118)
  // Stops the timer, so the hour of waiting below isn't a stall.
  next.requests[0]!.upload.onload()
  await passSeconds(3600)
  next.requests[0]!.respond(200, '{"file_url":"u"}')
  expect([await next.outcome, next.requests.length]).toMatchObject([{ success: true, fileUrl: 'u' }, 1])
})
