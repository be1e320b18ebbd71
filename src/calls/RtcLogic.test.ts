// @vitest-environment jsdom
import type { ReactElement } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { LoadingUtil, LoadStayType } from '../core/feedback/LoadingUtil'
import { lomuFloatToast } from '../core/feedback/lomuFloatToast'
import { navigator } from '../core/navigator/Navigator'
import { page } from '../core/navigator/page'
import { locator } from '../core/ServiceLocator'
import { fakeBackend } from '../core/testing/fakeBackend'
import { AgoraLogic } from '../im/AgoraLogic'
import { openTestAgora, testUserId } from '../im/testing/openTestAgora'
import { S } from '../l10n/S'
import { getCallToken, getChannelStatus } from '../model/call/rtcEndpoints'
import { getGroupId } from '../model/group/groupEndpoints'
import { testMessage } from '../model/testing/testMessage'
import { RtcLogic } from './RtcLogic'

/**
 * Replaced before each test, so that no call or ringing state carries over from the previous one.
 */
let rtcLogic: RtcLogic

beforeEach(async () => {
  await S.load('en')
  await openTestAgora()
  fakeBackend()
  locator.delete(RtcLogic)
  rtcLogic = locator.put(RtcLogic, () => new RtcLogic())
  // The app loads this code with the first call.
  await import('./lazyCallModules')
  // Time is faked only after the awaited setup. From here on, the ringing time passes only when a
  // test advances it.
  vi.useFakeTimers()
})
afterEach(() => {
  // Ends what still rings and closes the instance's BroadcastChannel, which would otherwise keep
  // reacting to messages that later tests post under the same name.
  rtcLogic.onClose()
  vi.useRealTimers()
})

/** Simulates a signal that arrives in the group "im1". */
async function receiveSignal(event: string, rtc: object = {}): Promise<void> {
  // An invitation that is valid for the test user. Keys in `rtc` override these, so a test names
  // just what differs: `{ targets: null }` keeps the group and the caller.
  const content = {
    targets: [testUserId],
    thirdId: 'im1',
    groupId: 'im1',
    groupName: 'Lisbon',
    userName: 'Ben',
  }
  const message = testMessage({}, { conversationId: 'im1', to: 'im1' })
  message.body = { event, params: { app_customexts: JSON.stringify({ rtc: { ...content, ...rtc } }) } }
  rtcLogic.addRtcMessageListener(message)
  // Showing a call awaits the lazy modules before it sets `incomingCall`, so the result can't be
  // checked right after the listener returns.
  await vi.advanceTimersByTimeAsync(10)
}

// Each row gives the event, the changed keys, and whether it rings. Signals arrive in "im1", so
// the row with "im2" contradicts the conversation it came through.
test.each([
  ['an invitation', 'rtc_group_invite', {}, true],
  ['an invitation for others', 'rtc_group_invite', { targets: ['2002'] }, false],
  ['an invitation without targets', 'rtc_group_invite', { targets: null }, false],
  ['an invitation that names another group', 'rtc_group_invite', { thirdId: 'im2' }, false],
  ['a malformed invitation', 'rtc_group_invite', { userName: 5 }, false],
  ['an ordinary message', 'group_chat', {}, false],
  ['a cancellation for the user', 'rtc_group_cancel', {}, false],
])('%s rings: $3', async (_, event, rtc, rings) => {
  await receiveSignal(event, rtc)
  expect([rtcLogic.incomingCall !== undefined, lomuFloatToast.current !== undefined]).toEqual([rings, rings])
})

test('only one call rings at a time, until it is cancelled or 30 seconds have passed', async () => {
  await receiveSignal('rtc_group_invite')
  const first = rtcLogic.incomingCall
  // While a call rings, `showIncomingCall` returns early. The same object must remain, not just
  // any call.
  await receiveSignal('rtc_group_invite', { userName: 'Chloe' })
  expect(rtcLogic.incomingCall).toBe(first)
  // A cancellation is matched by its group alone, unlike an invitation, so it takes effect even
  // without targets.
  await receiveSignal('rtc_group_cancel', { targets: null })
  expect([rtcLogic.incomingCall, lomuFloatToast.current, first!.call.state]).toEqual([
    undefined,
    undefined,
    'over',
  ])

  await receiveSignal('rtc_group_invite')
  // After 29 s the call still rings; with the next 1.5 s the total is 30.5 s, just past the limit.
  await vi.advanceTimersByTimeAsync(29_000)
  expect(rtcLogic.incomingCall).toBeDefined()
  await vi.advanceTimersByTimeAsync(1500)
  expect([rtcLogic.incomingCall, lomuFloatToast.current]).toEqual([undefined, undefined])
})

test('a call rings immediately and for the full 30 seconds, even if another one has just been declined', async () => {
  await receiveSignal('rtc_group_invite')
  rtcLogic.incomingCall!.decline()
  // Declining replaces the ringing toast with a card that stays for 4 s. The next call must take
  // its place at once instead of waiting for it to go.
  const declined = lomuFloatToast.current
  await receiveSignal('rtc_group_invite', { userName: 'Chloe' })
  expect([declined?.duration, lomuFloatToast.current?.duration]).toEqual([4000, 30_000])
  await vi.advanceTimersByTimeAsync(29_000)
  // 30 s minus the 29 s that have passed leaves 1. The remaining time of the declined card has no
  // influence.
  expect(rtcLogic.incomingCall?.secondsLeft).toBe(1)
})

test('a call that the user has already joined doesn’t ring', async () => {
  // The token never arrives, which holds the call in the state "joining" for the whole test.
  fakeBackend([getCallToken, () => new Promise(() => {})])
  await receiveSignal('rtc_group_invite')
  // Joining calls `stopRinging` for the same group, so the invitation disappears. The second one
  // below is then ignored by `isInCallOf`.
  void rtcLogic.startOrJoinCall(rtcLogic.incomingCall!.call.origin.group)
  await vi.advanceTimersByTimeAsync(10)
  expect([rtcLogic.incomingCall, rtcLogic.call?.state]).toEqual([undefined, 'joining'])
  await receiveSignal('rtc_group_invite')
  expect(rtcLogic.incomingCall).toBeUndefined()
})

test('answering a call hides the loading overlay of another page, so that the user can hang up', async () => {
  fakeBackend([getCallToken, () => new Promise(() => {})])
  page('/Home', () => () => null).openReplacingAll()
  // The overlay belongs to /Home, the page on top at this moment. It is out of the way while the
  // call's page is above it, and is back after the pop.
  LoadingUtil.show()
  await receiveSignal('rtc_group_invite')
  rtcLogic.incomingCall!.answer()
  expect([navigator.top?.name, LoadingUtil.loadStayType]).toEqual(['/GroupChatRoomPage', undefined])
  navigator.pop()
  expect(LoadingUtil.loadStayType).toBe(LoadStayType.ring)
})

test('the call’s page can be reopened above other pages, and makes room for a chat', async () => {
  fakeBackend([getCallToken, () => new Promise(() => {})])
  const routes = () => navigator.stack.map(({ name }) => name).join(' ')
  page('/Home', () => () => null).openReplacingAll()
  void rtcLogic.startOrJoinCall(locator.find(AgoraLogic).getGroup('im2'))
  await vi.advanceTimersByTimeAsync(10)
  // The stack is now /Home, /GroupChatRoomPage, /Notified. `showCallPage` closes the covered page
  // before it opens it again, so it appears once, at the top.
  void page('/Notified', () => () => null).open()
  expect(rtcLogic.isCallPageVisible).toBe(false)
  rtcLogic.showCallPage()
  expect([rtcLogic.isCallPageVisible, routes()]).toEqual([true, '/Home /Notified /GroupChatRoomPage'])

  // The active call is in "im2", so an invitation from "im1" still rings.
  await receiveSignal('rtc_group_invite')
  rtcLogic.incomingCall!.decline()
  // The toast isn't rendered here, so the test calls the card's handler through its props. The
  // chat then takes the place of the call's page in the stack.
  const card = lomuFloatToast.current!.content as ReactElement<{ onSendMessage(): void }>
  card.props.onSendMessage()
  expect(routes()).toBe('/Home /Notified /GroupChatMessagePage')
})

test('a minimized call comes back with the seconds that it had left, and ends after the same time if it stays minimized', async () => {
  await receiveSignal('rtc_group_invite')
  // 30 s minus 18 s leaves 12 s. The 5 s spent minimized below aren't subtracted, so the toast
  // returns with 12 s again.
  await vi.advanceTimersByTimeAsync(18_000)
  const incomingCall = rtcLogic.incomingCall!
  incomingCall.minimize()
  await vi.advanceTimersByTimeAsync(5000)
  expect([incomingCall.isMinimized, lomuFloatToast.current]).toEqual([true, undefined])
  incomingCall.show()
  expect([incomingCall.secondsLeft, lomuFloatToast.current?.duration]).toEqual([12, 12_000])

  incomingCall.minimize()
  // Minimizing starts a wait of the same 12 s, which 12.5 s exceeds.
  await vi.advanceTimersByTimeAsync(12_500)
  expect(rtcLogic.incomingCall).toBeUndefined()
})

// The assistant is filtered out by its `rtc_user_id`, and the user's own presence is recognized by
// `user_id`. A call goes on only if someone else remains and the user isn't among them.
test.each([
  ['keeps ringing for the remaining seconds', [{ user_id: '2002', rtc_user_id: '1002' }], 20],
  ['is over if only the assistant is left', [{ user_id: '0', rtc_user_id: '1' }], undefined],
  [
    'is over if the user has answered on another device',
    [{ user_id: testUserId, rtc_user_id: '1001' }],
    undefined,
  ],
])('after a reload, an incoming call %s', async (_, members, secondsLeft) => {
  await receiveSignal('rtc_group_invite')
  await vi.advanceTimersByTimeAsync(10_000)
  fakeBackend([getGroupId, () => ({ group_id: 'g1' })], [getChannelStatus, () => ({ members })])
  // The first instance stays open on purpose: its `onClose` would end the call and thereby clear
  // the stored entry that `onReady` reads here.
  const reloaded = new RtcLogic()
  reloaded.onReady()
  await vi.advanceTimersByTimeAsync(10)
  // The end time is stored, not the seconds: 30 s minus 10 s gives 20, and rounding absorbs the
  // few milliseconds of the waits.
  expect(reloaded.incomingCall?.secondsLeft).toBe(secondsLeft)
  reloaded.onClose()
})

test('declining a call stops the ringing in the other tabs', async () => {
  await receiveSignal('rtc_group_invite')
  // A channel doesn't receive its own messages, so a second one with the same name plays the other
  // tab.
  const otherTab = new BroadcastChannel('zorvi.calls')
  const notifiedGroup = new Promise((resolve) => {
    otherTab.onmessage = ({ data }) => resolve(data)
  })
  rtcLogic.incomingCall!.decline()
  expect(await notifiedGroup).toBe('im1')

  await receiveSignal('rtc_group_invite')
  expect(rtcLogic.incomingCall).toBeDefined()
  otherTab.postMessage('im1')
  // `waitFor` gives up after a second by default, long before the ringing would time out, so only
  // the message can have ended the call.
  await vi.waitFor(() => expect(rtcLogic.incomingCall).toBeUndefined())
  otherTab.close()
})

test('joining a call in another tab ends the active call, unless it’s the same one', async () => {
  // The 50 ms wait below has to pass in real time.
  vi.useRealTimers()
  fakeBackend([getCallToken, () => new Promise(() => {})])
  const otherTab = new BroadcastChannel('zorvi.calls')
  const received: unknown[] = []
  otherTab.onmessage = ({ data }) => received.push(data)
  void rtcLogic.startOrJoinCall(locator.find(AgoraLogic).getGroup('im1'))
  // The message is posted before the call is joined, so it arrives although the token never does.
  await vi.waitFor(() => expect(received).toEqual([{ joinedGroupId: 'im1' }]))

  otherTab.postMessage({ joinedGroupId: 'im1' })
  // Nothing observable happens when the message is ignored, so the test gives it time to arrive
  // before it checks that the call is still there.
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(rtcLogic.call).toBeDefined()
  otherTab.postMessage({ joinedGroupId: 'im2' })
  await vi.waitFor(() => expect(rtcLogic.call).toBeUndefined())
  otherTab.close()
})

test('starting or answering a call unlocks speech synthesis on iOS', async () => {
  const speak = vi.fn()
  vi.stubGlobal('CSS', { supports: () => true })
  vi.stubGlobal('SpeechSynthesisUtterance', class {})
  vi.stubGlobal('speechSynthesis', { speak, cancel() {} })
  void rtcLogic.startOrJoinCall(locator.find(AgoraLogic).getGroup('im2'))
  // Checked without awaiting anything: the unlocking must happen within the tap handler itself,
  // before `startOrJoinCall` reaches its first `await`.
  expect(speak).toHaveBeenCalledTimes(1)
  await receiveSignal('rtc_group_invite')
  rtcLogic.incomingCall!.answer()
  expect(speak).toHaveBeenCalledTimes(2)
  vi.unstubAllGlobals()
})
