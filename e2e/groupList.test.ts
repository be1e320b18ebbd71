/*
 * Checks the list of conversations: its order, unread counts, menu, search, loading and scrolling.
 * The helpers sign in, wait for a known group, and then act on rows found by the group's name.
 * Several tests open a second user, device or tab beside the first, change something in one and
 * wait for it in the other. Where a locator can't observe something, such as layout shifts or the
 * rows that are redrawn, a script in the page records it and the test reads the record at the end.
 */
import type { Page } from '@playwright/test'
import { demoPassword } from '../backend/accounts/demoAccounts'
import { signIn } from './signIn'
import { expect, test } from './test'
import { touchGestures } from './touchGestures'
import { framesOfScrolling } from './traceWhile'
import { waitForOfflineCache } from './waitForOfflineCache'

/**
 * Matches any part of the row's text, so the last message can match as well as the group's name.
 */
const row = (page: Page, name: string) => page.getByRole('listitem').filter({ hasText: name })
/** Excludes the user's chat with the assistant, which is always first. */
const groupNames = (page: Page) =>
  page
    .getByRole('listitem')
    .getByRole('heading')
    .filter({ hasNotText: /^Zorvi$/ })

/**
 * Returns the page, so that a new one can be opened and signed in within one expression.
 */
async function openList(page: Page, email: string): Promise<Page> {
  await signIn(page, email)
  await row(page, 'Lisbon in May').waitFor()
  return page
}

async function sendMessage(page: Page, group: string, text: string): Promise<void> {
  await row(page, group).click()
  await page.getByRole('textbox', { name: 'Message' }).fill(text)
  await page.getByRole('button', { name: 'Send', exact: true }).click()
  await page.goBack()
  // Going back takes a moment. Callers can rely on the list being in front again when this
  // resolves.
  await expect(page.locator('[data-route="/GroupChatMessagePage"]')).toHaveCount(0)
}

async function chooseFromMenu(page: Page, group: string, entry: string): Promise<void> {
  // A trial click waits until the row has stopped moving.
  await row(page, group).click({ trial: true })
  // Coordinates don't follow a moving element, so they are read after the row has come to rest,
  // and used at once.
  const { x, y } = (await row(page, group).boundingBox())!
  await (await touchGestures(page)).longPress([x + 150, y + 20], page.getByRole('menu'))
  await page.getByRole('menu').getByText(entry).click()
  // An open menu would cover the rows that the next step needs.
  await expect(page.getByRole('menu')).toHaveCount(0)
}

test('a new message moves the group to the top of other members’ lists, and only updates its own row', async ({
  page,
  browser,
}) => {
  await openList(page, 'ana@zorvi.test')
  // A page created from the browser gets its own context, so Ben's session doesn't replace Ana's.
  const ben = await openList(await browser.newPage(), 'ben@zorvi.test')
  // An array given to `toHaveText` must match the whole list in order.
  await expect(groupNames(page)).toHaveText(['Lisbon in May', 'Sunday Supper', 'Apt 4B', 'Run Club'])
  // With `toContainText`, other groups may stand between the two.
  await expect(groupNames(ben)).toContainText(['Lisbon in May', 'Movie Night'])

  await sendMessage(ben, 'Apt 4B', 'Gerald has a new leaf')
  await expect(row(page, 'Apt 4B')).toContainText(/2 Items.*Ben: +Gerald has a new leaf/)
  await expect(groupNames(page).first()).toHaveText('Apt 4B')

  // Records the ids of the groups whose rows change.
  await page.evaluate(() => {
    // A set counts a row once, however many of its nodes change.
    const changed = new Set<string | undefined>()
    Object.assign(window, { changed })
    new MutationObserver((changes) => {
      for (const { target } of changes) {
        // Text nodes have no `closest`, so the search starts at the parent element. A change to
        // the list itself, such as moving a row, finds no surrounding row and is recorded as
        // undefined. It would therefore count as a second entry.
        changed.add((target as Element).parentElement?.closest<HTMLElement>('li')?.dataset.id)
      }
    }).observe(document.querySelector('li[data-id]')!.closest('ul')!, {
      subtree: true,
      childList: true,
      characterData: true,
    })
  })
  // The group is already at the top, so this message gives no reason to reorder the list.
  await sendMessage(ben, 'Apt 4B', 'And a bud')
  await expect(row(page, 'Apt 4B')).toContainText('And a bud')
  // The page has shown the new text by now, so its changes are in the set.
  expect(await page.evaluate(() => (window as unknown as { changed: Set<string> }).changed.size)).toBe(1)

  await sendMessage(page, 'Apt 4B', 'Proud of him')
  // Sending opened the conversation, which also marks its messages as read.
  await expect(row(page, 'Apt 4B')).not.toContainText('Items')
  await expect(row(ben, 'Apt 4B')).toContainText('Proud of him')
  await ben.close()
})

test('many conversations show right after the first sign-in, without layout shifts', async ({ page }) => {
  const data = { email: 'ana@zorvi.test', password: demoPassword }
  // Signs in through the API, so that the groups exist before the app starts for the first time.
  const login = await (await page.request.post('/api/auth/token_by_email', { data })).json()
  for (let count = 0; count < 3; count++) {
    const response = await page.request.post('/api/group_chat/create_group', {
      headers: { authorization: `Bearer ${login.access_token}` },
      data: { source: 2, is_pre_existing_artifact: false, cardinality: 1 },
    })
    expect(response.ok()).toBe(true)
  }
  // Runs before the app's own scripts, so the first position of the heading is recorded too.
  await page.addInitScript(() => {
    const positions = new Set<number>()
    Object.assign(window, { positions })
    const recordPosition = () => {
      const chats = [...document.querySelectorAll('h2')].find(({ textContent }) => textContent === 'Chats')
      // Rounds to whole pixels, so that fractions don't count as a shift. Frames without the
      // heading add nothing.
      if (chats) positions.add(Math.round(chats.getBoundingClientRect().top))
      requestAnimationFrame(recordPosition)
    }
    requestAnimationFrame(recordPosition)
  })
  await openList(page, 'ana@zorvi.test')
  // Ana starts with four groups, so a fifth one shows that the list includes groups created above.
  await expect(groupNames(page).nth(4)).toBeInViewport()
  await expect(page.getByRole('button', { name: 'The Light at Grey Point' })).toBeVisible()
  // One distinct position means that the heading stayed in place from its first frame until the
  // list and the game card were there.
  expect(await page.evaluate(() => (window as unknown as { positions: Set<number> }).positions.size)).toBe(1)
})

test('messages that arrive in the background stay unread until the app is visible again', async ({
  page,
  browser,
}) => {
  await openList(page, 'ana@zorvi.test')
  const ben = await openList(await browser.newPage(), 'ben@zorvi.test')
  await row(page, 'Apt 4B').tap()
  await expect(page.locator('[data-route="/GroupChatMessagePage"]')).toContainText('Say hello to Gerald')
  const setVisibility = (visibility: string) =>
    page.evaluate((state) => {
      // Defines the property on the document itself, where it hides the browser's own value. It
      // has to be configurable, because the second call defines it again.
      Object.defineProperty(document, 'visibilityState', { value: state, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }, visibility)
  await setVisibility('hidden')
  await sendMessage(ben, 'Apt 4B', 'Anybody there?')
  // The open conversation receives the message even while hidden. Thus, the unread count below
  // can't be due to a missing message.
  await expect(page.locator('[data-route="/GroupChatMessagePage"]')).toContainText('Anybody there?')
  // A tab in the same context shares the session. It shows the unread state without touching the
  // first tab.
  const otherTab = await page.context().newPage()
  await otherTab.goto('/')
  await expect(row(otherTab, 'Apt 4B')).toContainText('1 Item')
  await setVisibility('visible')
  // The read state needs time to reach the other tab, so each attempt loads the list again. The
  // short timeout inside leaves time for further attempts.
  await expect(async () => {
    await otherTab.reload()
    await row(otherTab, 'Apt 4B').waitFor()
    await expect(row(otherTab, 'Apt 4B')).not.toContainText('Item', { timeout: 2000 })
  }).toPass()
  await ben.close()
})

test.describe('with the service worker', () => {
  test.use({ serviceWorkers: 'allow' })

  test('pinned, muted, unread and deleted chats stay that way after a reload and offline', async ({
    page,
    context,
  }) => {
    await openList(page, 'chloe@zorvi.test')
    await chooseFromMenu(page, 'Run Club', 'Pin Chat')
    await expect(groupNames(page).first()).toHaveText('Run Club')
    await chooseFromMenu(page, 'Lisbon in May', 'Mute Notifications')
    await chooseFromMenu(page, 'Lisbon in May', 'Mark as Unread')
    await chooseFromMenu(page, 'Movie Night', 'Delete')
    await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()

    // The same checks run three times: right after the changes, after a reload, and after a reload
    // without network.
    const expectAllChanges = async () => {
      // Matches the complete list, so it covers the pinned group's place at the top as well as the
      // absence of Movie Night.
      await expect(groupNames(page)).toHaveText(['Run Club', 'Lisbon in May', 'Sunday Supper'])
      await expect(row(page, 'Run Club').getByLabel('Pin Chat')).toBeVisible()
      await expect(row(page, 'Lisbon in May').getByLabel('Mute Notifications')).toBeVisible()
      await expect(row(page, 'Lisbon in May')).toContainText('[1 Items]')
    }
    await expectAllChanges()
    // Without a filled cache, the offline reload below would have nothing to load the app from.
    await waitForOfflineCache(page)
    await page.reload()
    await expectAllChanges()
    await context.setOffline(true)
    await page.reload()
    await expectAllChanges()
    // Shows that the app really is trying to connect, and that the list above came from the
    // device.
    await expect(page.getByRole('heading', { name: 'Retrieving' })).toBeVisible()
    await context.setOffline(false)
    // The level tells the page's title from the assistant's heading in the list.
    await expect(page.getByRole('heading', { name: 'Zorvi', level: 1 })).toBeVisible()

    await chooseFromMenu(page, 'Lisbon in May', 'Mark as Read')
    await expect(row(page, 'Lisbon in May')).not.toContainText('Items')
  })
})

test('the search field and the tabs filter the groups', async ({ page }) => {
  await openList(page, 'ana@zorvi.test')
  // Typed capitals and the space at the end are part of the test: together with the composed text,
  // the query becomes "IN MAY" and has to find "Lisbon in May".
  await page.getByPlaceholder('Search Group').fill('IN ')
  const devTools = await page.context().newCDPSession(page)
  // Leaves the word in composition, as phone keyboards do, so Enter arrives before the text is
  // committed.
  await devTools.send('Input.imeSetComposition', { text: 'MAY', selectionStart: 3, selectionEnd: 3 })
  await page.keyboard.press('Enter')
  await expect(page.getByPlaceholder('Search Group')).not.toBeFocused()
  await expect(groupNames(page)).toHaveText(['Lisbon in May'])
  await page.getByPlaceholder('Search Group').fill('zorvi ')
  // Counts all rows here, because `groupNames` leaves out the assistant, which is the one expected
  // result.
  await expect(page.getByRole('listitem')).toHaveCount(1)
  await expect(page.getByText('No Result')).toHaveCount(0)
  await page.getByPlaceholder('Search Group').fill('nowhere')
  await expect(page.getByText('No Result')).toBeVisible()
  // Going back ends the search instead of leaving the page, so all four groups return and the
  // field is empty.
  await page.goBack()
  await expect(groupNames(page)).toHaveCount(4)
  await expect(page.getByPlaceholder('Search Group')).toHaveValue('')
  await page.getByRole('tab', { name: 'Plots' }).click()
  await expect(groupNames(page)).toHaveCount(0)
})

test('signing in on another device signs this one out with a notice', async ({ page, browser }) => {
  await openList(page, 'ana@zorvi.test')
  // Waits from the start, because the toast disappears after a few seconds.
  const toast = page.getByText('log in again').waitFor()
  const otherDevice = await openList(await browser.newPage(), 'ana@zorvi.test')
  await toast
  await expect(page.locator('[data-route="/LoginPage"]')).toBeVisible()
  // The newer session has to survive the sign-out of the older one.
  await expect(row(otherDevice, 'Apt 4B')).toBeVisible()
  await otherDevice.close()
})

test('shows an error if the conversations can’t be loaded because the disk is full', async ({ page }) => {
  // Replaces the method on the prototype, so writes to every object store fail. The script runs
  // again after the reload, so retrying fails in the same way.
  await page.addInitScript(() => {
    IDBObjectStore.prototype.put = () => {
      throw new DOMException('The disk is full', 'QuotaExceededError')
    }
  })
  // The code that frees up space never loads.
  await page.route(/\/worker-.*\.js$/, () => {})
  await signIn(page, 'ana@zorvi.test')
  const dialog = page.getByRole('dialog')
  // Listens before the tap, because Retry reloads the page.
  const reloaded = page.waitForEvent('domcontentloaded')
  await dialog.getByRole('button', { name: 'Retry' }).tap()
  // Without this, the check below could look at the dialog from before the reload.
  await reloaded
  await expect(dialog.getByText('Load failed')).toBeVisible()
  await page.goBack()
  await expect(dialog).toHaveCount(0)
  // Closing the dialog must leave the error on the page itself, and not a loading notice that
  // stays forever.
  await expect(page.getByText('Load failed')).toBeVisible()
  await expect(page.getByText('Retrieving...')).toHaveCount(0)
})

test('scrolling the list never waits for the main thread, even with a floating button above it', async ({
  page,
}) => {
  await openList(page, 'ana@zorvi.test')
  await page.setViewportSize({ width: 412, height: 600 })
  // No locators from here on, because they add touch listeners, and scrolling would wait for those.
  await page.reload()
  // Queries the document directly, for the reason above. The floating button has to be there too,
  // since it is part of what is tested.
  const isReady = () =>
    !!document.querySelector('li[data-id]') && !!document.querySelector('[aria-label="Debug"]')
  await expect.poll(() => page.evaluate(isReady)).toBe(true)
  const top = await page.evaluate(async () => {
    const list = document.querySelector('ul')!
    // At the top of the page, a swipe could also refresh the list, which the main thread has to decide.
    list.scrollIntoView()
    // The promise passes its resolve function as the frame callback, so each round waits for one
    // frame. This lets the scrolling finish before the position is read.
    for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame)
    return list.getBoundingClientRect().top
  })
  // The browser generates this gesture itself. Touches sent by the test can be so slow that they open a menu.
  const devTools = await page.context().newCDPSession(page)
  const frames = await framesOfScrolling(page, () =>
    devTools.send('Input.synthesizeScrollGesture', { x: 150, y: 300, yDistance: 60 }),
  )
  expect(
    await page.evaluate(() => document.querySelector('ul')!.getBoundingClientRect().top),
  ).toBeGreaterThan(top)
  // Comparing sets requires that every frame has this state, and also fails if no frames were
  // recorded.
  expect(new Set(frames.map((frame) => frame.scroll_state))).toEqual(new Set(['SCROLL_COMPOSITOR_THREAD']))
})
