import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { loadingIndicator } from '../../../core/feedback/loadingIndicator'
import { navigator } from '../../../core/navigator/Navigator'
import { S } from '../../../l10n/S'
import { fileCache } from '../../../platform/files/FileCache'
import { browserPermissions } from '../../../platform/permissions/browserPermissions'
import { cancelAllDownloads, downloadMedia } from './downloadMedia'

const { toasts } = vi.hoisted(() => ({ toasts: [] as string[] }))
vi.mock('../../../core/feedback/toastUtil', () => ({ showFailToast: (text: string) => toasts.push(text) }))

const saved: string[] = []
let back: () => void
let answer: (signal: AbortSignal) => Promise<Response>
const picture = { url: 'https://a.test/1' }
const link = {
  click() {},
  set download(name: string) {
    saved.push(name)
  },
}

beforeAll(() => S.load('en'))
beforeEach(() => {
  saved.length = toasts.length = 0
  vi.stubGlobal('location', { href: 'https://zorvi.test/', origin: 'https://zorvi.test' })
  vi.stubGlobal('document', { createElement: () => link })
  vi.stubGlobal('fetch', (_: string, { signal }: RequestInit) => answer(signal!))
  vi.spyOn(fileCache, 'isCached').mockResolvedValue(false)
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

const reply = (body: string, type: string, status = 200) =>
  new Response(body, { status, headers: { 'Content-Type': type } })

test.each([
  ['image', 'Our boat: "Mia" 2025', 'image/png', /^Our boat Mia 2025_\d{13}\.png$/],
  ['image', '日落。', 'image/svg+xml', /^zorvi_\d{13}\.svg$/],
  ['video', '', 'application/octet-stream', /^zorvi_\d{13}\.mp4$/],
] as const)('of kind %s, "%s" is saved under a name of its own', async (kind, title, type, name) => {
  answer = async () => reply('content', type)
  expect(await downloadMedia(kind, { ...picture, title })).toMatch(new RegExp(`^${kind}_\\d+_\\d{13}$`))
  expect(saved).toEqual([expect.stringMatching(name)])
  expect([loadingIndicator.text, loadingIndicator.isSuccess]).toEqual(['Saved', true])
})

test.each([
  ['is gone', () => reply('', 'image/png', 404)],
  ['is empty', () => reply('', 'image/png')],
  ['is the page of a network that wants a sign-in', () => reply('<html>', 'text/html')],
])('what %s is not saved, and the user hears of it', async (_, reply) => {
  answer = async () => reply()
  expect(await downloadMedia('image', picture)).toBeUndefined()
  expect([saved, loadingIndicator.text]).toEqual([[], undefined])
  expect(toasts).toEqual(['Network connection failed. Please try again.'])
})

test.each([
  ['closing a viewer', cancelAllDownloads],
  ['back', () => back()],
])('%s ends all downloads', async (_, cancel) => {
  vi.spyOn(navigator, 'pushBackHandler').mockImplementation((close) => {
    back = close
    return () => {}
  })
  answer = (signal) =>
    new Promise((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)))
  const downloads = [downloadMedia('image', picture), downloadMedia('video', { url: 'https://a.test/2' })]
  await vi.waitFor(() => expect(loadingIndicator.text).toBe('Saving…'))
  cancel()
  expect(await Promise.all(downloads)).toEqual([undefined, undefined])
  expect([saved, toasts, loadingIndicator.text]).toEqual([[], ['Cancel', 'Cancel'], undefined])
})

test.each([
  ['denied', 'granted', true, false],
  ['denied', 'denied', false, true],
  ['denied', 'permanentlyDenied', false, false],
  ['permanentlyDenied', 'denied', false, true],
] as const)(
  'a permission that is %s and then %s: saved %s, explained %s',
  async (...[before, after, isSaved, isExplained]) => {
    vi.spyOn(browserPermissions, 'check').mockResolvedValue(before)
    vi.spyOn(browserPermissions, 'request').mockResolvedValue(after)
    const push = vi.spyOn(navigator, 'push').mockResolvedValue(undefined)
    answer = async () => reply('content', 'image/png')
    await downloadMedia('image', picture)
    expect([saved.length === 1, push.mock.calls.length === 1]).toEqual([isSaved, isExplained])
  },
)
