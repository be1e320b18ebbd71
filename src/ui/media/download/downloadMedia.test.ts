import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { progressPopup } from '../../../core/feedback/progressPopup'
import { navigator } from '../../../core/navigator/Navigator'
import { S } from '../../../l10n/S'
import { fileCache } from '../../../platform/files/FileCache'
import { browserPermissions } from '../../../platform/permissions/browserPermissions'
import { cancelAllDownloads, downloadMedia } from './downloadMedia'

const { toasts } = vi.hoisted(() => ({ toasts: [] as string[] }))
vi.mock('../../../core/feedback/toastUtil', () => ({ showFailToast: (text: string) => toasts.push(text) }))

const saved: string[] = []
let pressBack: () => void
let respond: (signal: AbortSignal) => Promise<Response>
const image = { url: 'https://a.test/1' }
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
  vi.stubGlobal('fetch', (_: string, { signal }: RequestInit) => respond(signal!))
  vi.spyOn(fileCache, 'isCached').mockResolvedValue(false)
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

const createResponse = (body: string, type: string, status = 200) =>
  new Response(body, { status, headers: { 'Content-Type': type } })

test.each([
  ['image', 'Our boat: "Mia" 2025', 'image/png', /^Our boat Mia 2025_\d{13}\.png$/],
  ['image', '日落。', 'image/svg+xml', /^zorvi_\d{13}\.svg$/],
  ['video', '', 'application/octet-stream', /^zorvi_\d{13}\.mp4$/],
] as const)('saves the %s "%s" of type %s as $3', async (kind, title, type, name) => {
  respond = async () => createResponse('content', type)
  expect(await downloadMedia(kind, { ...image, title })).toMatch(new RegExp(`^${kind}_\\d+_\\d{13}$`))
  expect(saved).toEqual([expect.stringMatching(name)])
  expect([progressPopup.text, progressPopup.isSuccess]).toEqual(['Saved', true])
})

test.each([
  ['is missing', () => createResponse('', 'image/png', 404)],
  ['is empty', () => createResponse('', 'image/png')],
  ['is the sign-in page of a captive portal', () => createResponse('<html>', 'text/html')],
])('a file that %s isn’t saved, and the user sees an error', async (_, createResponse) => {
  respond = async () => createResponse()
  expect(await downloadMedia('image', image)).toBeUndefined()
  expect([saved, progressPopup.text]).toEqual([[], undefined])
  expect(toasts).toEqual(['Network connection failed. Please try again.'])
})

test.each([
  ['closing a viewer', cancelAllDownloads],
  ['the back button', () => pressBack()],
])('%s cancels all downloads', async (_, cancel) => {
  vi.spyOn(navigator, 'pushBackHandler').mockImplementation((close) => {
    pressBack = close
    return () => {}
  })
  respond = (signal) =>
    new Promise((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)))
  const downloads = [downloadMedia('image', image), downloadMedia('video', { url: 'https://a.test/2' })]
  await vi.waitFor(() => expect(progressPopup.text).toBe('Saving…'))
  cancel()
  expect(await Promise.all(downloads)).toEqual([undefined, undefined])
  expect([saved, toasts, progressPopup.text]).toEqual([[], ['Cancel', 'Cancel'], undefined])
})

test.each([
  ['prompt', 'granted', true, false],
  ['prompt', 'prompt', false, true],
  ['prompt', 'denied', false, false],
  ['denied', 'denied', false, true],
] as const)(
  'photo permission %s, then %s after the prompt → saved: %s, explanation shown: %s',
  async (...[before, after, isSaved, isExplained]) => {
    vi.spyOn(browserPermissions, 'check').mockResolvedValue(before)
    vi.spyOn(browserPermissions, 'request').mockResolvedValue(after)
    const push = vi.spyOn(navigator, 'push').mockResolvedValue(undefined)
    respond = async () => createResponse('content', 'image/png')
    await downloadMedia('image', image)
    expect([saved.length === 1, push.mock.calls.length === 1]).toEqual([isSaved, isExplained])
  },
)
