import { signIn } from './signIn'
import { expect, test } from './test'
import { touchGestures } from './touchGestures'

test('a page is drawn aside from the left edge, and a reload begins at the first one', async ({ page }) => {
  await page.goto('/')
  await page.getByRole('button', { name: 'Continue with other ways' }).click()
  const open = async () => {
    await page.getByRole('button', { name: 'Sign Up' }).click()
    await expect(page.getByPlaceholder('Verification Code')).toBeVisible()
  }
  const register = page.locator('[data-route="/RegisterWidget"]')

  await open()
  await (await touchGestures(page)).move([
    [4, 300],
    [320, 310],
  ])
  await expect(register).toHaveCount(0)

  await open()
  await page.reload()
  await expect(page.getByRole('button', { name: 'Continue with other ways' })).toBeVisible()
  await expect(register).toHaveCount(0)
  expect(await page.evaluate(() => history.state?.depth ?? 0)).toBe(0)
})

test('pages whose lists scroll are drawn aside, too', async ({ page }) => {
  await signIn(page)
  await page.getByText('Apt 4B').first().tap()
  await page.locator('[data-route="/GroupChatMessagePage"]').getByLabel('More', { exact: true }).tap()
  const settings = page.locator('[data-route="/GroupSetPage"]')
  await settings.getByRole('button', { name: 'Remove' }).tap()
  const members = page.locator('[data-route="/ManageMemberPage"]')
  await members.getByText('Ben').tap({ trial: true })
  const { move } = await touchGestures(page)
  for (const route of [members, settings]) {
    await move([
      [4, 420],
      [320, 430],
    ])
    await expect(route).toHaveCount(0)
  }
})

test('a reload leads back into the conversation, and from there back leads home', async ({ page }) => {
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
  await page.reload()
  await expect(page.getByText('Run Club')).toBeVisible()
  await expect(conversation).toHaveCount(0)
})

test('a page whose code does not arrive has a way back, and comes at the next try', async ({ page }) => {
  await signIn(page)
  const isCode = /\/assets\/.*\.js$/
  await page.route(isCode, (route) => route.abort())
  const create = page.getByLabel('Create Character')
  const form = page.locator('[data-route="/CreateGameCharacterPage"]')
  await create.tap()
  await form.getByLabel('Back').tap()
  await expect(form).toHaveCount(0)

  await create.tap()
  const retry = form.getByText('Retry')
  await retry.waitFor()
  await page.unroute(isCode)
  await retry.tap()
  await expect(async () => {
    // Some browsers need a new start for it.
    if ((await form.count()) === 0) await create.tap()
    // It begins with a picture.
    await expect(page.getByText('Album')).toBeVisible({ timeout: 2000 })
  }).toPass()
})

test('a finger can’t touch what lies beneath a page on its way in', async ({ page }) => {
  await signIn(page)
  await page.reload()
  await page.getByText('Apt 4B').first().waitFor()
  // From within, as a finger: the taps of tests count as those of a screen reader, which must not see it either.
  const touched = await page.evaluate(async () => {
    const rows = [...document.querySelectorAll<HTMLElement>('li [role="button"]')]
    rows.find(({ textContent }) => textContent?.includes('Apt 4B'))!.click()
    const touched = new Set<string | undefined>()
    const home = document.querySelector<HTMLElement>('[data-route="/MainTabPage"]')!
    while (!home.inert) {
      await new Promise(requestAnimationFrame)
      const isOpening = document.querySelector('[data-route="/GroupChatMessagePage"]')
      const route = document.elementFromPoint(30, 600)?.closest<HTMLElement>('[data-route]')
      if (isOpening) touched.add(route?.dataset.route)
    }
    return [...touched]
  })
  expect(touched).not.toContain('/MainTabPage')
})

test('whoever goes back at once from what took the place of a sheet is rid of both', async ({ page }) => {
  await signIn(page)
  await page.getByText('Apt 4B').first().tap()
  await page.getByText('You are a hero').click({ button: 'right' })
  await page.getByRole('dialog', { name: 'Message' }).getByText('Forward').tap()
  const instead = page.getByText('Send to TaZuri')
  await instead.tap({ trial: true })
  // The page stays on its way in.
  const browser = await page.context().newCDPSession(page)
  await browser.send('Animation.setPlaybackRate', { playbackRate: 0 })
  await instead.tap()
  await expect(page.locator('[data-route]')).toHaveCount(4)
  await page.goBack()
  await browser.send('Animation.setPlaybackRate', { playbackRate: 1 })
  await expect(page.locator('[data-route]')).toHaveCount(2)
})

test('a page that another one replaces stays in its place until that one covers it', async ({ page }) => {
  await signIn(page)
  await page.getByRole('button', { name: 'Create Group Chat' }).tap()
  await page.getByRole('checkbox', { name: 'Ben' }).tap()
  const browser = await page.context().newCDPSession(page)
  await browser.send('Animation.setPlaybackRate', { playbackRate: 0 })
  // Not by a tap: the day's rewards, told meanwhile, would lie over it for good.
  await page.getByRole('button', { name: 'Done(1)' }).press('Enter')
  await page.locator('[data-route="/GroupChatMessagePage"]').waitFor({ state: 'attached' })
  await expect(page.locator('[data-route="/InvitePeople"]')).toHaveCSS('animation-name', 'none')
})

test('neither a key nor a screen reader gets beneath a page that a finger has opened', async ({ page }) => {
  await signIn(page)
  // The taps of tests count as those of a screen reader; this one is a finger's again.
  await page.evaluate(() =>
    addEventListener('click', (event) => Object.defineProperty(event, 'detail', { value: 1 }), true),
  )
  const conversation = page.locator('[data-route="/GroupChatMessagePage"]')
  const row = page.getByText('Apt 4B').first()
  await row.waitFor()
  // It stays on its way in.
  const browser = await page.context().newCDPSession(page)
  await browser.send('Animation.setPlaybackRate', { playbackRate: 0 })
  await row.tap()
  await conversation.waitFor({ state: 'attached' })
  const home = page.locator('[data-route="/MainTabPage"]')
  await expect(home).toHaveJSProperty('inert', false)
  await expect(home.getByRole('listitem')).toHaveCount(0)
  await expect(home.locator(':focus')).toHaveCount(0)

  await page.keyboard.press('Enter')
  await browser.send('Animation.setPlaybackRate', { playbackRate: 1 })
  await page.goBack()
  await expect(conversation).toHaveCount(0)
})

test('a conversation is drawn while the finger lies on its row, and opens when it is lifted', async ({
  page,
}) => {
  await signIn(page)
  await page.reload()
  const row = page.getByText('Apt 4B').first()
  await row.waitFor()
  const conversation = page.locator('[data-route="/GroupChatMessagePage"]')
  const drawn = page.locator('#phone > [aria-hidden] article')
  const { touch } = await touchGestures(page)
  // On a busy machine the touch may take so long that a menu answers it.
  await expect(async () => {
    await page.keyboard.press('Escape')
    const { x, y } = (await row.boundingBox())!
    await touch('touchStart', [x + 5, y + 5])
    await drawn
      .last()
      .waitFor({ state: 'attached', timeout: 300 })
      .catch(() => {})
    const wasDrawn = (await drawn.count()) > 0 && (await conversation.count()) === 0
    await touch('touchEnd')
    await expect(conversation.locator('article').last()).toBeInViewport({ timeout: 3000 })
    if (!wasDrawn) await page.goBack()
    expect(wasDrawn).toBe(true)
  }).toPass()
  await expect(conversation.getByText('Say hello to Gerald')).toHaveCount(1)
  await expect(drawn).toHaveCount(0)
})
