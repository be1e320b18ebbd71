/*
 * Checks how pages, found by their `data-route` attribute, are opened, covered, replaced and
 * closed by swipes, back navigation and reloads. A page counts as closed when its element is gone
 * from the document. Where the state in the middle of a transition matters, a DevTools session
 * sets the playback rate of animations to 0, which holds that state for as long as the test needs.
 * Such sessions exist only in Chromium.
 */
import { signIn } from './signIn'
import { expect, test } from './test'
import { touchGestures } from './touchGestures'

test('a swipe from the left edge closes a page, and a reload returns to the first page', async ({ page }) => {
  await page.goto('/')
  await page.getByRole('button', { name: 'Continue with other ways' }).click()
  const open = async () => {
    await page.getByRole('button', { name: 'Sign Up' }).click()
    await expect(page.getByPlaceholder('Verification Code')).toBeVisible()
  }
  const register = page.locator('[data-route="/RegisterWidget"]')

  await open()
  // Starts 4 pixels from the left edge and moves 316 pixels to the right but only 10 down, so it
  // is clearly horizontal.
  await (await touchGestures(page)).move([
    [4, 300],
    [320, 310],
  ])
  await expect(register).toHaveCount(0)

  await open()
  await page.reload()
  await expect(page.getByRole('button', { name: 'Continue with other ways' })).toBeVisible()
  await expect(register).toHaveCount(0)
  // The history has to be back at its start too, not just the visible page. A missing state counts
  // as depth 0.
  expect(await page.evaluate(() => history.state?.depth ?? 0)).toBe(0)
})

test('a swipe from the left edge also closes pages with scrolling lists', async ({ page }) => {
  await signIn(page)
  await page.getByText('Apt 4B').first().tap()
  await page.locator('[data-route="/GroupChatMessagePage"]').getByLabel('More', { exact: true }).tap()
  const settings = page.locator('[data-route="/GroupSetPage"]')
  await settings.getByRole('button', { name: 'Remove' }).tap()
  const members = page.locator('[data-route="/ManageMemberPage"]')
  // A trial tap waits until the element is stable and can be hit, but doesn't tap it. Without it,
  // the swipe could begin while the page is still opening.
  await members.getByText('Ben').tap({ trial: true })
  const { move } = await touchGestures(page)
  // The order matters: the member list lies above the settings, and each swipe may close just the
  // topmost page.
  for (const route of [members, settings]) {
    await move([
      [4, 420],
      [320, 430],
    ])
    await expect(route).toHaveCount(0)
  }
})

test('a reload reopens the conversation, and going back from there leads to the home page', async ({
  page,
}) => {
  await signIn(page)
  await page.getByText('Apt 4B').first().tap()
  const conversation = page.locator('[data-route="/GroupChatMessagePage"]')
  await conversation.getByLabel('More', { exact: true }).tap()
  await expect(page.locator('[data-route="/GroupSetPage"]')).toBeVisible()
  await page.reload()
  await expect(conversation).toContainText('Say hello to Gerald')
  await expect(page.locator('[data-route="/GroupSetPage"]')).toHaveCount(0)

  await page.goBack()
  await expect(conversation).toHaveCount(0)
  // The second reload shows that going back also made the app forget the conversation, which would
  // otherwise be reopened as it was above.
  await page.reload()
  await expect(page.getByText('Run Club')).toBeVisible()
  await expect(conversation).toHaveCount(0)
})

test('a page whose code fails to load can be closed, and opens on a retry', async ({ page }) => {
  await signIn(page)
  const codeUrls = /\/assets\/.*\.js$/
  // Set up after signing in, so the home page already works and just the scripts requested from
  // now on fail.
  await page.route(codeUrls, (route) => route.abort())
  const create = page.getByLabel('Create Character')
  const form = page.locator('[data-route="/CreateGameCharacterPage"]')
  await create.tap()
  await form.getByLabel('Back').tap()
  await expect(form).toHaveCount(0)

  await create.tap()
  const retry = form.getByText('Retry')
  // The error has to be visible before scripts are let through again. Otherwise the page could
  // load at the first attempt and never offer a retry.
  await retry.waitFor()
  await page.unroute(codeUrls)
  await retry.tap()
  await expect(async () => {
    // Some browsers never retry a failed import. The app then reloads.
    if ((await form.count()) === 0) await create.tap()
    // The first step is choosing an image.
    await expect(page.getByText('Album')).toBeVisible({ timeout: 2000 })
  }).toPass()
})

test('the page below can’t be touched while a new page is opening', async ({ page }) => {
  await signIn(page)
  await page.reload()
  await page.getByText('Apt 4B').first().waitFor()
  // Clicks from inside the page, which the app treats as a touch. Playwright's taps look like those of a screen reader,
  // for which the page below is hidden immediately.
  const touched = await page.evaluate(async () => {
    const rows = [...document.querySelectorAll<HTMLElement>('li [role="button"]')]
    rows.find(({ textContent }) => textContent?.includes('Apt 4B'))!.click()
    const touched = new Set<string | undefined>()
    const home = document.querySelector<HTMLElement>('[data-route="/MainTabPage"]')!
    // Takes one sample per frame until the home page becomes inert, which covers the time in which
    // a touch could still get through to it.
    while (!home.inert) {
      await new Promise(requestAnimationFrame)
      const isOpening = document.querySelector('[data-route="/GroupChatMessagePage"]')
      const route = document.elementFromPoint(30, 600)?.closest<HTMLElement>('[data-route]')
      // Frames before the conversation is in the document don't count, because the home page is
      // rightly on top then.
      if (isOpening) touched.add(route?.dataset.route)
    }
    return [...touched]
  })
  expect(touched).not.toContain('/MainTabPage')
})

test('going back while a page is replacing a sheet closes both', async ({ page }) => {
  await signIn(page)
  await page.getByText('Apt 4B').first().tap()
  await page.getByText('You are a hero').click({ button: 'right' })
  await page.getByRole('dialog', { name: 'Message' }).getByText('Forward').tap()
  const sendToChat = page.getByText('Send to TaZuri')
  // Waits for the sheet to come to rest, because the animations are frozen next and it would stay
  // wherever it was.
  await sendToChat.tap({ trial: true })
  // Keeps the page from finishing its transition.
  const devTools = await page.context().newCDPSession(page)
  await devTools.send('Animation.setPlaybackRate', { playbackRate: 0 })
  await sendToChat.tap()
  // With the transition frozen, four pages are in the document at once. A single step back has to
  // bring them down to two, so the sheet and the page replacing it must both go.
  await expect(page.locator('[data-route]')).toHaveCount(4)
  await page.goBack()
  await devTools.send('Animation.setPlaybackRate', { playbackRate: 1 })
  await expect(page.locator('[data-route]')).toHaveCount(2)
})

test('a page that is being replaced doesn’t move until the new one covers it', async ({ page }) => {
  await signIn(page)
  await page.getByRole('button', { name: 'Create Group Chat' }).tap()
  await page.getByRole('checkbox', { name: 'Ben' }).tap()
  const devTools = await page.context().newCDPSession(page)
  await devTools.send('Animation.setPlaybackRate', { playbackRate: 0 })
  // With a key, because a toast about daily credits could cover the button and, without animations, never disappear.
  await page.getByRole('button', { name: 'Done(1)' }).press('Enter')
  // Waits for `attached` and not for the default `visible`, because the new page is frozen at the
  // start of its transition.
  await page.locator('[data-route="/GroupChatMessagePage"]').waitFor({ state: 'attached' })
  await expect(page.locator('[data-route="/InvitePeople"]')).toHaveCSS('animation-name', 'none')
})

test('keyboards and screen readers can’t reach the page below one that was opened by touch', async ({
  page,
}) => {
  await signIn(page)
  // Reverts `prepareAppForTests`, so that the tap counts as a touch and not as a screen reader's.
  await page.evaluate(() =>
    addEventListener('click', (event) => Object.defineProperty(event, 'detail', { value: 1 }), true),
  )
  const conversation = page.locator('[data-route="/GroupChatMessagePage"]')
  const row = page.getByText('Apt 4B').first()
  await row.waitFor()
  // Keeps the page from finishing its transition.
  const devTools = await page.context().newCDPSession(page)
  await devTools.send('Animation.setPlaybackRate', { playbackRate: 0 })
  await row.tap()
  await conversation.waitFor({ state: 'attached' })
  const home = page.locator('[data-route="/MainTabPage"]')
  // The page isn't inert yet, as the transition is unfinished. Even so, the role query below must
  // find no list items, since it skips what is hidden from screen readers, and the focus must have
  // left the page.
  await expect(home).toHaveJSProperty('inert', false)
  await expect(home.getByRole('listitem')).toHaveCount(0)
  await expect(home.locator(':focus')).toHaveCount(0)

  // If the row still had the focus, Enter would activate it again. The single step back below then
  // has to be enough to close the conversation.
  await page.keyboard.press('Enter')
  await devTools.send('Animation.setPlaybackRate', { playbackRate: 1 })
  await page.goBack()
  await expect(conversation).toHaveCount(0)
})

test('a conversation is prerendered while its row is touched, and opens when the finger is lifted', async ({
  page,
}) => {
  await signIn(page)
  await page.reload()
  const row = page.getByText('Apt 4B').first()
  await row.waitFor()
  const conversation = page.locator('[data-route="/GroupChatMessagePage"]')
  // The prerendered copy sits in a hidden child of `#phone`, so it can be told apart from the
  // opened page, which has a `data-route`.
  const prerenderedMessages = page.locator('#phone > [aria-hidden] article')
  const { touch } = await touchGestures(page)
  // On a busy machine, the touch may take so long that it opens a menu.
  await expect(async () => {
    await page.keyboard.press('Escape')
    const { x, y } = (await row.boundingBox())!
    await touch('touchStart', [x + 5, y + 5])
    // A timeout is swallowed here, so that `touchEnd` is sent in any case and the finger doesn't
    // stay down for the next attempt.
    await prerenderedMessages
      .last()
      .waitFor({ state: 'attached', timeout: 300 })
      .catch(() => {})
    // Has to be read before the finger is lifted, because lifting it opens the conversation and
    // ends the state in question.
    const wasPrerendered = (await prerenderedMessages.count()) > 0 && (await conversation.count()) === 0
    await touch('touchEnd')
    await expect(conversation.locator('article').last()).toBeInViewport({ timeout: 3000 })
    // Returns to the list before the check below fails, so that `toPass` can start over from the
    // same place.
    if (!wasPrerendered) await page.goBack()
    expect(wasPrerendered).toBe(true)
  }).toPass()
  await expect(conversation.getByText('Say hello to Gerald')).toHaveCount(1)
  await expect(prerenderedMessages).toHaveCount(0)
})
