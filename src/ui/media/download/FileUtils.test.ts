import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ApiProvider } from '../../../core/ApiProvider'
import { locator } from '../../../core/ServiceLocator'
import { localFiles } from '../../../platform/files/localFiles'
import { FileUtils } from './FileUtils'

let requests: [url: string, authorization: string | undefined][]

beforeEach(() => {
  requests = []
  vi.stubGlobal('location', { origin: 'https://zorvi.test' })
  vi.stubGlobal('document', { createElement: () => ({ click: () => {} }) })
  vi.stubGlobal('fetch', async (url: string | URL, { headers, signal }: RequestInit) => {
    signal?.throwIfAborted()
    requests.push([String(url), (headers as Record<string, string>)?.Authorization])
    return new Response('12345678', { headers: { 'Content-Length': '8' } })
  })
  locator.delete(ApiProvider)
  locator.put(ApiProvider, () => ({ token: 'Bearer mine' }) as ApiProvider)
})
afterEach(() => vi.unstubAllGlobals())

test('replaces characters that file names can’t contain', async () => {
  const path = await new FileUtils().downloadFile({
    fileName: 'a<b>c:d"e/f\\g|h?i*j.pdf',
    url: 'https://elsewhere.test/a',
  })
  expect(path).toMatch(/\/a_b_c_d_e_f_g_h_i_j\.pdf$/)
  expect((await localFiles.file(path!)).size).toBe(8)
})

test('reports a progress of 1 at the end of the download', async () => {
  const progress: number[] = []
  await new FileUtils().downloadFile({
    fileName: 'a.pdf',
    url: 'https://elsewhere.test/a',
    onProgress: (fraction) => progress.push(fraction),
  })
  expect(progress.at(-1)).toBe(1)
})

test.each([
  ['/api/report/export_ppt', ['https://zorvi.test/api/report/export_ppt', 'Bearer mine']],
  ['https://elsewhere.test/a', ['https://elsewhere.test/a', undefined]],
  ['//elsewhere.test/a', undefined],
  ['@elsewhere.test/a', ['https://zorvi.test/@elsewhere.test/a', 'Bearer mine']],
])('sends the token for %s only if it is a path of the back end', async (url, expected) => {
  await new FileUtils().downloadFile({ fileName: 'a', url })
  expect(requests[0]).toEqual(expected)
})

test('an instance that was cancelled starts no more downloads', async () => {
  const files = new FileUtils()
  files.cancelDownload()
  expect(await files.downloadFile({ fileName: 'a', url: 'https://elsewhere.test/a' })).toBeUndefined()
})
