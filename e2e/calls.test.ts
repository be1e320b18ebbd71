/*
 * Holds group calls between separate browsers and checks ringing, sound, captions, navigation and
 * the release of microphone and camera. Apart from the test of the friends list, the tests open
 * their users with `openCallerPage`, place calls with `startCall`, and then find their way with
 * `room` and `conversation`. The audio probe in each caller's page tells what is heard and how
 * many microphones are open. These browsers don't belong to the `page` fixture, so the tests close
 * them at the end.
 */
import type { Page } from '@playwright/test'
import { audioProbeOf, openCallerPage } from './callers'
import { signIn } from './signIn'
import { expect, test } from './test'
import { touchGestures } from './touchGestures'

const room = (page: Page) => page.locator('[data-route="/GroupChatRoomPage"]')
/**
 * Skips a conversation that is marked as leaving, so that during a transition the locator doesn't
 * match the old page as well as the new one.
 */
const conversation = (page: Page) => page.locator('[data-route="/GroupChatMessagePage"]:not([data-leaving])')

/** Opens the group and calls these members. */
async function startCall(page: Page, ...friends: string[]): Promise<void> {
  await page.getByText('Lisbon in May').first().tap()
  // Labels match parts of a text regardless of case by default, so without `exact` this would also
  // find "In a voice call".
  await conversation(page).getByLabel('Voice', { exact: true }).tap()
  for (const name of friends) await page.getByRole('checkbox').filter({ hasText: name }).tap()
  const done = page.getByText(`Done (${friends.length})`)
  // A toast about daily credits may appear under the finger and intercept the tap.
  await expect(async () => {
    // `isVisible` doesn't wait, so a retry taps only if the button is still there. If the tap
    // worked but the page closes slowly, the next round just checks again.
    if (await done.isVisible()) await done.tap({ timeout: 5000 })
    await expect(done).toHaveCount(0, { timeout: 5000 })
  }).toPass()
}

test('members of a call hear each other and see captions, can leave the call page, and can hang up', async ({
  playwright: { chromium },
  demoBackend,
}) => {
  // Only the first user's microphone makes a sound, so a tone near 800 Hz in the other browser
  // must come from her.
  const [ana, ben] = await Promise.all([
    openCallerPage(chromium, demoBackend.url, 'ana@zorvi.test', 800),
    openCallerPage(chromium, demoBackend.url, 'ben@zorvi.test', 0),
  ])
  await startCall(ana, 'Ben')
  await expect(ben.getByText('invites you to join the "Lisbon in May" group call.')).toBeVisible()
  await expect(ben.getByRole('alert')).toBeFocused()
  await ben.getByLabel('Answer Call').tap()

  await expect(async () => {
    const frequency = await audioProbeOf(ben).loudestFrequency()
    // The pitch of the test sound varies by up to 3%, which is 24 Hz here, and the probe's steps
    // are about 12 Hz wide at a sample rate of 48 kHz. Retrying bridges the pauses between
    // syllables and the time to connect.
    expect(Math.abs(frequency - 800)).toBeLessThan(40)
  }).toPass()
  await expect(room(ben).locator('[data-speaking]').filter({ hasText: 'Ana' })).toBeVisible()
  await room(ben).getByLabel('Transcribing').tap()
  await expect(
    room(ben)
      .getByText(/^Ana Zorvi, what should we cook/)
      .first(),
  ).toBeVisible()
  // The assistant's suggestion depends on how often it was asked before.
  await expect(
    room(ben)
      .getByText(/^Zorvi .*I’ll put the details in the chat/)
      .first(),
  ).toBeVisible()

  // After the user has scrolled back, the captions soon follow the conversation again.
  const captions = room(ben).getByRole('list').filter({ hasText: 'what should we cook' }).locator('..')
  // The offset is 0 at the newest caption and negative further back, so dragging the finger down
  // by 80 pixels must make it negative.
  const scrollOffset = () => captions.evaluate(({ scrollTop }) => Math.round(scrollTop))
  const { x, y } = (await captions.boundingBox())!
  await (await touchGestures(ben)).move([
    [x + 100, y + 20],
    [x + 100, y + 100],
  ])
  // This is read once, right after the swipe, because the captions return to 0 by themselves.
  expect(await scrollOffset()).toBeLessThan(0)
  await expect.poll(scrollOffset).toBe(0)

  // In landscape, the participants and the button to hang up are visible, too.
  const portrait = ben.viewportSize()!
  await ben.setViewportSize({ width: 852, height: 330 })
  // A ratio slightly below 1 tolerates fractions of a pixel at the edges.
  await expect(room(ben).getByLabel('Leave')).toBeInViewport({ ratio: 0.99 })
  await expect(room(ben).getByRole('listitem').filter({ hasText: /^Ana$/ })).toBeInViewport({ ratio: 0.99 })
  await ben.setViewportSize(portrait)

  await room(ana).getByLabel('Hide').tap()
  await expect(room(ana)).toHaveCount(0)
  await expect(conversation(ana).getByText('Who brings the dessert?').first()).toBeVisible()
  await ana.getByLabel('In a voice call').tap()
  await room(ana).getByLabel('Voice', { exact: true }).tap()
  await expect(room(ben).locator('[data-speaking]').filter({ hasText: 'Ana' })).toHaveCount(0)
  // The probe reports 0 when no sound exceeds its threshold, so muting must silence the stream and
  // not just change the display.
  await expect.poll(() => audioProbeOf(ben).loudestFrequency()).toBe(0)

  await room(ana).getByLabel('Leave').tap()
  await expect(room(ben).getByRole('listitem').filter({ hasText: /^Ana$/ })).toHaveCount(0)
  // The call goes on without the person who started it, and ends only after the other user has
  // left, too.
  await expect(conversation(ana).getByText('2 members in voice...')).toBeVisible()
  await room(ben).getByLabel('Leave').tap()
  await expect(conversation(ana).getByText('members in voice')).toHaveCount(0)
  await expect(conversation(ana).getByText('Voice call ended')).toBeVisible()
  // A track that is still live would keep the microphone in use after the call.
  for (const page of [ana, ben]) expect(await audioProbeOf(page).openMicrophoneCount()).toBe(0)
  await Promise.all([ana, ben].map((page) => page.context().browser()!.close()))
})

test('going back repeatedly doesn’t leave the call, not even from the home page', async ({
  playwright: { chromium },
  demoBackend,
}) => {
  const ana = await openCallerPage(chromium, demoBackend.url, 'ana@zorvi.test', 0)
  const devTools = await ana.context().newCDPSession(ana)
  /**
   * Uses the browser's back button, which skips history entries that were added without a user gesture. Evaluating code
   * in the page would count as a gesture.
   */
  const goBack = async (times: number) => {
    for (let time = 0; time < times; time++) {
      await devTools.send('Input.dispatchMouseEvent', { type: 'mouseReleased', x: 9, y: 9, button: 'back' })
      // A step back may change nothing that could be awaited, so each one gets a fixed time to
      // settle.
      await ana.waitForTimeout(500)
    }
  }
  await startCall(ana, 'Ben')
  // Going back is only meaningful once she has joined, which her entry in the list shows.
  await room(ana).getByRole('listitem').filter({ hasText: 'Ana' }).waitFor()
  await goBack(3)
  await room(ana).getByLabel('Hide').tap()
  await expect(room(ana)).toHaveCount(0)
  // With the call page hidden, these steps lead beyond the home page, and the call page must come
  // back instead of the app being left.
  await goBack(3)
  await expect(room(ana).getByRole('listitem').filter({ hasText: 'Ana' })).toBeVisible()

  await room(ana).getByLabel('Leave').tap()
  await expect(ana.getByText('Run Club')).toBeVisible()
  // After the call, the history must be back at its first entry, where `depth` is 0 or missing.
  // Evaluating code counts as a gesture, so this comes after the last use of `goBack`.
  await expect.poll(() => ana.evaluate(() => history.state?.depth ?? 0)).toBe(0)
  await ana.context().browser()!.close()
})

test('the camera page turns the camera off while a call covers it', async ({
  playwright: { chromium },
  demoBackend,
}) => {
  const ana = await openCallerPage(chromium, demoBackend.url, 'ana@zorvi.test', 0)
  await startCall(ana, 'Ben')
  await room(ana).getByRole('listitem').filter({ hasText: 'Ana' }).waitFor()
  await room(ana).getByLabel('Hide').tap()
  await ana.goBack()
  for (const name of ['Profile', 'Edit', 'Camera']) await ana.getByRole('button', { name }).first().tap()
  const view = ana.locator('[data-route="/CameraPicker"] video')
  const camera = () =>
    view.evaluate(({ srcObject }: HTMLVideoElement) => {
      // The result is undefined without a stream. Expecting "ended" therefore proves that the
      // track was really stopped, not merely detached from the video.
      return (srcObject as MediaStream | null)?.getTracks()[0]?.readyState
    })
  await expect.poll(camera).toBe('live')
  await ana.getByLabel('In a voice call').tap()
  await expect.poll(camera).toBe('ended')
  await room(ana).getByLabel('Hide').tap()
  // An ended track can't become live again, so the page has to request the camera anew.
  await expect.poll(camera).toBe('live')
  await ana.context().browser()!.close()
})

test('the list of friends doesn’t move when one of them is selected', async ({ page }) => {
  await signIn(page)
  const pickTwo = async () => {
    const friends = ['Ben', 'Chloe'].map((name) => page.getByRole('checkbox').filter({ hasText: name }))
    await friends[0]!.waitFor()
    // Both positions are measured before the first tap. Tapping the locators instead would find a
    // moved friend again and hide the very shift that this test is about.
    const boxes = await Promise.all(friends.map((friend) => friend.boundingBox()))
    for (const box of boxes) await page.touchscreen.tap(box!.x + 99, box!.y + 9)
    for (const friend of friends) await expect(friend).toBeChecked()
  }
  await page.getByRole('button', { name: 'Create Group Chat' }).tap()
  await pickTwo()
  await page.goBack()
  // The first list must be gone, or its checkboxes could be mistaken for those of the second one.
  await expect(page.getByRole('checkbox')).toHaveCount(0)
  await page.getByText('Lisbon in May').first().tap()
  await conversation(page).getByLabel('Voice', { exact: true }).tap()
  await pickTwo()
})

test('a canceled call doesn’t ring or keep the microphone on, and ringing stops when the caller disappears', async ({
  playwright: { chromium },
  demoBackend,
}) => {
  const [ana, ben] = await Promise.all([
    openCallerPage(chromium, demoBackend.url, 'ana@zorvi.test', 0),
    openCallerPage(chromium, demoBackend.url, 'ben@zorvi.test', 0),
  ])

  // The caller leaves before the call has started.
  let releaseToken = () => {}
  // Holds back the reply to the first token request until `releaseToken` is called. With `times:
  // 1`, the second call below isn't delayed.
  const tokenReleased = new Promise<void>((resolve) => {
    releaseToken = resolve
  })
  await ana.route('**/generate_rtc_user_token/**', (route) => tokenReleased.then(() => route.continue()), {
    times: 1,
  })
  await startCall(ana, 'Ben')
  await room(ana).getByLabel('Leave').tap()
  await expect(room(ana)).toHaveCount(0)
  releaseToken()
  // The late token must have no effect, and an absence can't be awaited, so this gives the app a
  // second to do something wrong.
  await ana.waitForTimeout(1000)
  expect(await audioProbeOf(ana).openMicrophoneCount()).toBe(0)
  await expect(ben.getByLabel('Answer Call')).toHaveCount(0)

  // The caller's app is closed while the call is ringing.
  await conversation(ana).getByLabel('Back').tap()
  await startCall(ana, 'Ben')
  await ben.getByLabel('Answer Call').waitFor()
  // Closes just the page, without hanging up first. Its browser keeps running until the end of the
  // test.
  await ana.close()
  await expect(ben.getByLabel('Answer Call')).toHaveCount(0)
  await Promise.all([ana, ben].map((page) => page.context().browser()!.close()))
})
