// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { eventBus } from '../core/EventBus'
import { NetworkStatusEvent } from '../core/events/NetworkStatusEvent'
import { LoadingUtil, LoadStayType } from '../core/feedback/LoadingUtil'
import { snackBar } from '../core/feedback/SnackBar'
import { navigator } from '../core/navigator/Navigator'
import { ErrorResponse, fakeBackend } from '../core/testing/fakeBackend'
import { signInTestUser } from '../core/testing/signInTestUser'
import { S } from '../l10n/S'
import { getGroupInfo } from '../model/group/groupEndpoints'
import { getGroupInfoByShareCode } from '../model/group/memberEndpoints'
import { getOrCreateSharedProductGroup } from '../model/product/productEndpoints'
import { appLinks } from '../platform/appLinks/appLinks'
import { GlobalAppLinkUtils as links } from './GlobalAppLinkUtils'

/**
 * The requests that the fake back end has received in the current test, in order.
 */
let requests: ReturnType<typeof fakeBackend>
/**
 * Each function answers one held request with a 404, in the order of the requests. This lets a
 * test decide what happens before a response arrives.
 */
let pendingResponses: (() => void)[]
const requestedCodes = () => requests.map(([, request]) => (request as { code: string }).code)

const showSnackBar = vi.spyOn(snackBar, 'show').mockReturnValue()
// The handler is registered once for all tests, so its state carries over. The first test leaves
// it signed in, and the tests that expect a link to be followed at once depend on that.
links.onRegisterAppLinks()

beforeEach(async () => {
  await S.load('en')
  // This doesn't tell the link handler about the sign-in. Only `onInitHandleAppLinks` does.
  signInTestUser('ana')
  navigator.replaceAll({ name: '/Home', kind: 'page', render: () => null })
  pendingResponses = []
  const respondLater = () =>
    new Promise<ErrorResponse>((resolve) =>
      pendingResponses.push(() => resolve(new ErrorResponse(404, { detail: 'Gone' }))),
    )
  requests = fakeBackend([getGroupInfoByShareCode, respondLater])
})

test('follows only the newest link after sign-in, and again if the session ended before the response', async () => {
  appLinks.dispatchLink('https://a.test/g/old')
  appLinks.dispatchLink('https://a.test/g/new')
  // This path matches no link type, so it must not replace the link that is already waiting.
  appLinks.dispatchLink('https://a.test/about')
  expect([links.pendingLink, requestedCodes()]).toEqual(['https://a.test/g/new', []])

  links.onInitHandleAppLinks()
  await vi.waitFor(() => expect(requestedCodes()).toEqual(['new']))
  expect(links.pendingLink).toBeUndefined()

  // The session ends before the back end has responded.
  links.onSignedOut()
  // `onSignedOut` has already moved the link from the active ones back to `pendingLink`, so it
  // waits for the next sign-in whatever this late response says.
  pendingResponses[0]!()
  expect(links.pendingLink).toBe('https://a.test/g/new')
  links.onInitHandleAppLinks()
  await vi.waitFor(() => expect(requestedCodes()).toEqual(['new', 'new']))
  pendingResponses[1]!()
})

test('follows a new link immediately, and ignores another tap on a link that the user is still waiting for', async () => {
  const tap = (code: string) => appLinks.dispatchLink(`https://a.test/g/${code}`)
  showSnackBar.mockClear()
  // The link "old" is never requested, because the next one arrives while its code is still loading.
  tap('old')
  // The first tap on "a" cancels "old". The second is ignored, because the same link is active and
  // the user is still on the same page.
  tap('a')
  tap('a')
  await vi.waitFor(() => expect(requestedCodes()).toEqual(['a']))
  expect(LoadingUtil.loadStayType).toBe(LoadStayType.ring)
  tap('b')
  await vi.waitFor(() => expect(requestedCodes()).toEqual(['a', 'b']))
  pendingResponses[0]!()
  // Gives the code that handles the first response time to run. Otherwise, the next check would
  // pass before an error message could appear.
  await new Promise((resolve) => setTimeout(resolve))
  // The failure of the replaced link "a" stays silent, and the loading ring remains for "b".
  expect([showSnackBar.mock.calls, LoadingUtil.loadStayType]).toEqual([[], LoadStayType.ring])

  // Once the user has left the page, they no longer count as waiting for "b", so another tap
  // requests it again.
  void navigator.push({ name: '/Chat', kind: 'page', render: () => null })
  tap('b')
  await vi.waitFor(() => expect(requestedCodes()).toEqual(['a', 'b', 'b']))
  pendingResponses[1]!()
  pendingResponses[2]!()
  // Both requests for "b" fail, but the first was cancelled by the second, so there is a single
  // message.
  await vi.waitFor(() => expect(showSnackBar).toHaveBeenCalledOnce())
})

test('retries a link after its code failed to load, once the phone is online and the user still waits for it', async () => {
  // The strategy is imported when a link needs it, so this makes that import fail. The handler
  // treats this like a lost connection and keeps the link for later.
  vi.doMock('./strategies/AppLinkSingularStrategy', () => {
    throw new Error('Failed to fetch')
  })
  appLinks.dispatchLink('zorvi://open/fun')
  await vi.waitFor(() => expect(links.pendingLink).toBe('zorvi://open/fun'))
  expect(showSnackBar.mock.lastCall?.[0].text).toBe('Network connection lost')

  const followCampaignLink = vi.fn()
  vi.doMock('./strategies/AppLinkSingularStrategy', () => ({ followCampaignLink }))
  void navigator.push({ name: '/Chat', kind: 'page', render: () => null })
  // The user is on another page now, so the retry is skipped but stays registered for the next
  // time the phone goes online.
  eventBus.fire(new NetworkStatusEvent(['wifi']))
  // Something that must not happen can't be waited for, so this allows a short time for a wrong
  // call to show up.
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(followCampaignLink).not.toHaveBeenCalled()
  navigator.pop()
  eventBus.fire(new NetworkStatusEvent(['wifi']))
  await vi.waitFor(() => expect(followCampaignLink).toHaveBeenCalledOnce())
  expect(links.pendingLink).toBeUndefined()
})

test.each([
  ['g/abc', getGroupInfoByShareCode],
  ['filter/c?userid=u', getOrCreateSharedProductGroup],
  ['filter/c?group_id=g', getGroupInfo],
])('%s is retried when the phone goes online, with a single error message', async (path, endpoint) => {
  // Without a status, it stands for a request that got no response, which is what makes a link
  // retryable.
  let response = new ErrorResponse()
  // Reads the variable at each request, so that assigning a new response below changes the next
  // answer.
  requests = fakeBackend([endpoint, () => response])
  showSnackBar.mockClear()
  appLinks.dispatchLink(`https://a.test/${path}`)
  // Requests 1 and 2 get no response, and each time the link is pending again. Going online in
  // round 2 sends request 3, which gets a 403. That is a real response, so the link isn't kept.
  for (const times of [1, 2]) {
    await vi.waitFor(() =>
      expect([requests.length, links.pendingLink]).toEqual([times, `https://a.test/${path}`]),
    )
    // Still one message in round 2, because a retry knows that the user was already notified.
    expect(showSnackBar.mock.calls.map(([{ text }]) => text)).toEqual(['Network connection lost'])
    if (times === 2) response = new ErrorResponse(403)
    eventBus.fire(new NetworkStatusEvent(['wifi']))
  }
  await vi.waitFor(() => expect([requests.length, links.pendingLink]).toEqual([3, undefined]))
})

test.each([
  ['/', undefined],
  ['/g/abc?sender=7', 'http://localhost:3000/g/abc?sender=7'],
  ['/?link=web%2Bzorvi%3A%2F%2Fopen%2Ffun', 'zorvi://open/fun'],
])('initialLink() at %s → %s', (path, link) => {
  history.replaceState(null, '', path)
  expect(appLinks.initialLink()).toBe(link)
})
