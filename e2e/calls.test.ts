import type { Page } from '@playwright/test'
import { audioProbeOf, openCallerPage } from './callers'
import { signIn } from './signIn'
import { expect, test } from './test'
import { touchGestures } from './touchGestures'

const room = (page: Page) => page.locator('[data-route="/GroupChatRoomPage"]')
const conversation = (page: Page) => page.locator('[data-route="/GroupChatMessagePage"]:not([data-leaving])')

/** Somebody opens the group and rings these friends. */
async function startCall(page: Page, ...friends: string[]): Promise<void> {
  await page.getByText('Lisbon in May').first().tap()
  await conversation(page).getByLabel('Voice', { exact: true }).tap()
  for (const name of friends) await page.getByRole('checkbox').filter({ hasText: name }).tap()
  const done = page.getByText(`Done (${friends.length})`)
  // The notice of the day's credits may slide in beneath the finger, and takes that tap.
  await expect(async () => {
    if (await done.isVisible()) await done.tap({ timeout: 5000 })
    await expect(done).toHaveCount(0, { timeout: 5000 })
  }).toPass()
}

test('friends call, hear and read each other, look elsewhere meanwhile, and hang up', async ({
  playwright: { chromium },
  demoBackend,
}) => {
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
    expect(Math.abs(frequency - 800)).toBeLessThan(40)
  }).toPass()
  await expect(room(ben).locator('[data-speaking]').filter({ hasText: 'Ana' })).toBeVisible()
  await room(ben).getByLabel('Transcribing').tap()
  await expect(
    room(ben)
      .getByText(/^Ana Zorvi, what should we cook/)
      .first(),
  ).toBeVisible()
  // What it proposes depends on how often it was asked meanwhile.
  await expect(
    room(ben)
      .getByText(/^Zorvi .*The rest is in the chat/)
      .first(),
  ).toBeVisible()

  // Whoever reads what was said before soon follows again, though people go on talking.
  const subtitles = room(ben).getByRole('list').filter({ hasText: 'what should we cook' }).locator('..')
  const readBack = () => subtitles.evaluate(({ scrollTop }) => Math.round(scrollTop))
  const { x, y } = (await subtitles.boundingBox())!
  await (await touchGestures(ben)).move([
    [x + 100, y + 20],
    [x + 100, y + 100],
  ])
  expect(await readBack()).toBeLessThan(0)
  await expect.poll(readBack).toBe(0)

  // Nobody has to turn the phone back to hang up, or to see who is there.
  const upright = ben.viewportSize()!
  await ben.setViewportSize({ width: 852, height: 330 })
  await expect(room(ben).getByLabel('Leave')).toBeInViewport({ ratio: 0.99 })
  await expect(room(ben).getByRole('listitem').filter({ hasText: /^Ana$/ })).toBeInViewport({ ratio: 0.99 })
  await ben.setViewportSize(upright)

  await room(ana).getByLabel('Hide').tap()
  await expect(room(ana)).toHaveCount(0)
  await expect(conversation(ana).getByText('Who brings the dessert?').first()).toBeVisible()
  await ana.getByLabel('In a voice call').tap()
  await room(ana).getByLabel('Voice', { exact: true }).tap()
  await expect(room(ben).locator('[data-speaking]').filter({ hasText: 'Ana' })).toHaveCount(0)
  await expect.poll(() => audioProbeOf(ben).loudestFrequency()).toBe(0)

  await room(ana).getByLabel('Leave').tap()
  await expect(room(ben).getByRole('listitem').filter({ hasText: /^Ana$/ })).toHaveCount(0)
  await expect(conversation(ana).getByText('2 members in voice...')).toBeVisible()
  await room(ben).getByLabel('Leave').tap()
  await expect(conversation(ana).getByText('members in voice')).toHaveCount(0)
  await expect(conversation(ana).getByText('Voice call ended')).toBeVisible()
  for (const page of [ana, ben]) expect(await audioProbeOf(page).openMicrophoneCount()).toBe(0)
  await Promise.all([ana, ben].map((page) => page.context().browser()!.close()))
})

test('back after back stays in a call, also from the home page', async ({
  playwright: { chromium },
  demoBackend,
}) => {
  const ana = await openCallerPage(chromium, demoBackend.url, 'ana@zorvi.test', 0)
  const browser = await ana.context().newCDPSession(ana)
  /** The browser's own, which passes over what was added without a touch. Any question to the page would count as one. */
  const goBack = async (times: number) => {
    for (let time = 0; time < times; time++) {
      await browser.send('Input.dispatchMouseEvent', { type: 'mouseReleased', x: 9, y: 9, button: 'back' })
      await ana.waitForTimeout(500)
    }
  }
  await startCall(ana, 'Ben')
  await room(ana).getByRole('listitem').filter({ hasText: 'Ana' }).waitFor()
  await goBack(3)
  await room(ana).getByLabel('Hide').tap()
  await expect(room(ana)).toHaveCount(0)
  await goBack(3)
  await expect(room(ana).getByRole('listitem').filter({ hasText: 'Ana' })).toBeVisible()

  await room(ana).getByLabel('Leave').tap()
  await expect(ana.getByText('Run Club')).toBeVisible()
  await expect.poll(() => ana.evaluate(() => history.state?.depth ?? 0)).toBe(0)
  await ana.context().browser()!.close()
})

test('a camera is off beneath a call, and on again when one comes back to it', async ({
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
      return (srcObject as MediaStream | null)?.getTracks()[0]?.readyState
    })
  await expect.poll(camera).toBe('live')
  await ana.getByLabel('In a voice call').tap()
  await expect.poll(camera).toBe('ended')
  await room(ana).getByLabel('Hide').tap()
  await expect.poll(camera).toBe('live')
  await ana.context().browser()!.close()
})

test('whom one picks next stays under the finger', async ({ page }) => {
  await signIn(page)
  const pickTwo = async () => {
    const friends = ['Ben', 'Chloe'].map((name) => page.getByRole('checkbox').filter({ hasText: name }))
    await friends[0]!.waitFor()
    const places = await Promise.all(friends.map((friend) => friend.boundingBox()))
    for (const place of places) await page.touchscreen.tap(place!.x + 99, place!.y + 9)
    for (const friend of friends) await expect(friend).toBeChecked()
  }
  await page.getByRole('button', { name: 'Create Group Chat' }).tap()
  await pickTwo()
  await page.goBack()
  await expect(page.getByRole('checkbox')).toHaveCount(0)
  await page.getByText('Lisbon in May').first().tap()
  await conversation(page).getByLabel('Voice', { exact: true }).tap()
  await pickTwo()
})

test('whoever gives up or vanishes leaves nothing behind', async ({
  playwright: { chromium },
  demoBackend,
}) => {
  const [ana, ben] = await Promise.all([
    openCallerPage(chromium, demoBackend.url, 'ana@zorvi.test', 0),
    openCallerPage(chromium, demoBackend.url, 'ben@zorvi.test', 0),
  ])

  // Before the call has begun.
  let letGo = () => {}
  const held = new Promise<void>((resolve) => {
    letGo = resolve
  })
  await ana.route('**/generate_rtc_user_token/**', (route) => held.then(() => route.continue()), { times: 1 })
  await startCall(ana, 'Ben')
  await room(ana).getByLabel('Leave').tap()
  await expect(room(ana)).toHaveCount(0)
  letGo()
  await ana.waitForTimeout(1000)
  expect(await audioProbeOf(ana).openMicrophoneCount()).toBe(0)
  await expect(ben.getByLabel('Answer Call')).toHaveCount(0)

  // While it rings: the phone of the one who calls is gone at once.
  await conversation(ana).getByLabel('Back').tap()
  await startCall(ana, 'Ben')
  await ben.getByLabel('Answer Call').waitFor()
  await ana.close()
  await expect(ben.getByLabel('Answer Call')).toHaveCount(0)
  await Promise.all([ana, ben].map((page) => page.context().browser()!.close()))
})
