/*
 * Covers when the app asks for permission to notify, what its notifications say, when they
 * disappear and where a tap on them leads. Messages come from a second user in a separate browser
 * context or, in the last test, from push messages delivered through DevTools. The results are
 * read inside the service worker, which `workerOf` returns once it is active. The tests wait for
 * `pushRegistration` before they expect notifications, and start that wait before the step that
 * triggers it, as an earlier response would be missed.
 */
import type { Page, Worker } from '@playwright/test'
import { signIn, signInByForm } from './signIn'
import { expect, test } from './test'

// `workerOf` depends on this: without a registered service worker, `navigator.serviceWorker.ready`
// never resolves.
test.use({ serviceWorkers: 'allow' })

/**
 * Matches any part of the row's text, so the preview of a message counts as well as the name of
 * the chat.
 */
const row = (page: Page, name: string) => page.getByRole('listitem').filter({ hasText: name })
const conversation = (page: Page) => page.locator('[data-route="/GroupChatMessagePage"]')

/** Only changes what the app sees. For the browser and the service worker, the page stays visible. */
const setVisibility = (page: Page, visibility: 'hidden' | 'visible') =>
  page.evaluate((state) => {
    // Shadows the browser's own property on this one document. It has to be configurable, or a
    // second call could not change it back. The event is sent by hand because redefining the
    // property triggers none.
    Object.defineProperty(document, 'visibilityState', { value: state, configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
  }, visibility)

async function workerOf(page: Page): Promise<Worker> {
  // `void` drops the registration, which can't be passed from the page to the test.
  await page.evaluate(async () => void (await navigator.serviceWorker.ready))
  return page.context().serviceWorkers()[0]!
}

const shownNotifications = (worker: Worker) =>
  worker.evaluate(async () => {
    const { registration } = self as unknown as ServiceWorkerGlobalScope
    // Uses the same lock as the app, because Chromium can omit a notification that is just being shown.
    const shown = await navigator.locks.request('zorvi-notifications', () => registration.getNotifications())
    // Turns a notification into one comparable line, such as `Apt 4B (2) | Ben: Or Monday |
    // /files/ready/ben.png`. The icon is cut down to its path, so the expectations don't depend on
    // the server's address.
    return shown.map(({ title, body, icon }) => `${title} | ${body} | ${new URL(icon).pathname}`)
  })

/** Whether a page is visible, as far as the service worker knows. */
const hasVisiblePage = (worker: Worker) =>
  worker.evaluate(async () => {
    const { clients } = self as unknown as ServiceWorkerGlobalScope
    // Includes pages that the worker doesn't control yet, such as one that was loaded before the
    // worker became active.
    const pages = await clients.matchAll({ type: 'window', includeUncontrolled: true })
    return pages.some(({ visibilityState }) => visibilityState === 'visible')
  })

/** Simulates a tap on the first notification in the service worker. */
const tapNotification = (worker: Worker) =>
  worker.evaluate(async () => {
    const scope = self as unknown as ServiceWorkerGlobalScope
    // A notification has to be shown already, so callers poll for it first. Without one, the event
    // below can't be constructed.
    const [notification] = await scope.registration.getNotifications()
    const event = new NotificationEvent('notificationclick', { notification: notification! })
    const work: Promise<unknown>[] = []
    // The browser's own `waitUntil` throws for events that a script dispatches. The replacement
    // collects the promises, so the test can wait until the handler has finished.
    Object.defineProperty(event, 'waitUntil', { value: (promise: Promise<unknown>) => work.push(promise) })
    scope.dispatchEvent(event)
    // Some of these fail, because only a real tap may open or focus a window.
    await Promise.allSettled(work)
  })

async function sendMessage(page: Page, text: string): Promise<void> {
  await page.getByRole('textbox', { name: 'Message' }).fill(text)
  // Needs `exact`, because names are otherwise matched by substring and other buttons could match
  // too.
  await page.getByRole('button', { name: 'Send', exact: true }).click()
}

/** Runs in the page. Changes the title when the app asks for permission, because browsers show no prompt in tests. */
function markPermissionRequest(): void {
  Notification.requestPermission = async () => {
    document.title = 'Asked'
    // `default` means that the user has not decided, so permission is only there once a test
    // grants it through the browser context.
    return 'default'
  }
}

/** Removes Ben from a group as Ana, whose home page has to be open. */
async function removeBen(ana: Page, groupName: string): Promise<void> {
  // The stored value is a JSON string that contains JSON again, so it is parsed once in the page
  // and once more below.
  const login = await ana.evaluate(() => JSON.parse(localStorage.getItem('zorvi.loginData')!))
  const headers = { Authorization: `Bearer ${JSON.parse(login).access_token}` }
  // The row carries a different ID from the one that `delete_members` takes, so the group is
  // looked up first.
  const third_chat_group_id = await row(ana, groupName).getAttribute('data-id')
  const groupRequest = { headers, data: { third_chat_group_id } }
  const group = (await (await ana.request.post('/api/group_chat/get_group_info', groupRequest)).json()).data
  const user_infos = [{ registration_credential: 'ben@zorvi.test', auth_type: 'email', role_id: '' }]
  await ana.request.post('/api/group_chat/delete_members', {
    headers,
    data: { group_id: group.id, user_infos },
  })
}

const pushRegistration = (page: Page) => page.waitForResponse(/set_firebase_token/)

test('asks for permission after the first sent message, then shows notifications that open the conversation', async ({
  page,
  browser,
}) => {
  // Has to be added before signing in, as init scripts run when a document is created, ahead of
  // the app's own code.
  await page.addInitScript(markPermissionRequest)
  await signIn(page)
  await row(page, 'Apt 4B').click()
  await expect(page).not.toHaveTitle('Asked')
  await sendMessage(page, 'Who waters Gerald?')
  await expect(page).toHaveTitle('Asked')
  const isRegistered = pushRegistration(page)
  await page.context().grantPermissions(['notifications'])
  await isRegistered
  const worker = await workerOf(page)

  // `browser.newPage` creates a context of its own, so this user's login doesn't replace the first
  // one's.
  const ben = await browser.newPage()
  await signIn(ben, 'ben@zorvi.test')
  await row(ben, 'Apt 4B').click()
  await sendMessage(ben, 'I do')
  await expect(conversation(page)).toContainText('I do')
  expect(await shownNotifications(worker)).toEqual([])

  await page.goBack()
  // The conversation has to be gone before the next message arrives, or the message would count as
  // read.
  await expect(conversation(page)).toHaveCount(0)
  await setVisibility(page, 'hidden')
  await sendMessage(ben, 'Every Sunday')
  await expect
    .poll(() => shownNotifications(worker))
    .toEqual(['Apt 4B | Ben: Every Sunday | /files/ready/ben.png'])
  // The second unread message doesn't add a notification. It replaces the first one, with its own
  // text and a count of 2 in the title.
  await sendMessage(ben, 'Or Monday')
  await expect
    .poll(() => shownNotifications(worker))
    .toEqual(['Apt 4B (2) | Ben: Or Monday | /files/ready/ben.png'])
  // Makes writes to the cache fail in the worker from here on. A tap still has to open the
  // conversation.
  await worker.evaluate(() => {
    Cache.prototype.put = async () => {
      throw new DOMException('The disk is full', 'QuotaExceededError')
    }
  })
  await tapNotification(worker)
  await expect(conversation(page)).toContainText('Or Monday')
  await expect.poll(() => shownNotifications(worker)).toEqual([])

  // Reading the message in another tab removes the notification.
  await page.goBack()
  await expect(conversation(page)).toHaveCount(0)
  await sendMessage(ben, 'Tuesday, then')
  await expect.poll(() => shownNotifications(worker)).toHaveLength(1)
  // A tab in the same context shares the login, the storage and the service worker.
  const otherTab = await page.context().newPage()
  await otherTab.goto('/')
  await row(otherTab, 'Apt 4B').click()
  await expect.poll(() => shownNotifications(worker)).toEqual([])
  await ben.close()
})

test('asks for permission after reading a new message, and removes recalled messages from notifications', async ({
  browser,
  context,
  page,
}) => {
  await page.addInitScript(markPermissionRequest)
  await signIn(page, 'ben@zorvi.test')
  const worker = await workerOf(page)
  const ana = await browser.newPage()
  await signIn(ana)
  await row(ana, 'Apt 4B').click()

  // Opening a chat without a new message, and then receiving one in the list, must not lead to the
  // question. It may only come once the new message is opened.
  await row(page, 'Lisbon in May').click()
  await page.goBack()
  await expect(conversation(page)).toHaveCount(0)
  await sendMessage(ana, 'Who is in?')
  await expect(row(page, 'Apt 4B')).toContainText('Who is in?')
  await expect(page).not.toHaveTitle('Asked')
  await row(page, 'Apt 4B').click()
  await expect(page).toHaveTitle('Asked')
  await page.goBack()
  const isRegistered = pushRegistration(page)
  await context.grantPermissions(['notifications'])
  await isRegistered

  await setVisibility(page, 'hidden')
  await sendMessage(ana, 'Soup at eight')
  await expect
    .poll(() => shownNotifications(worker))
    .toEqual(['Apt 4B | Ana: Soup at eight | /files/ready/ana.png'])
  await sendMessage(ana, 'I owe Chloe 50')
  await expect
    .poll(() => shownNotifications(worker))
    .toEqual(['Apt 4B (2) | Ana: I owe Chloe 50 | /files/ready/ana.png'])
  const recall = async (text: string) => {
    await conversation(ana).getByText(text).last().click({ button: 'right' })
    await ana.getByRole('button', { name: 'Recall' }).click()
  }
  // Two messages are unread. Recalling the older one lowers the count to 1, so the `(2)`
  // disappears while the newer text stays.
  await recall('Soup at eight')
  await expect
    .poll(() => shownNotifications(worker))
    .toEqual(['Apt 4B | Ana: I owe Chloe 50 | /files/ready/ana.png'])
  await sendMessage(ana, 'Bring bowls')
  await expect
    .poll(() => shownNotifications(worker))
    .toEqual(['Apt 4B (2) | Ana: Bring bowls | /files/ready/ana.png'])
  // Recalling the newest of two is different: its text is replaced by a notice, while the count
  // falls back to 1 for the message that is still unread. Once that one is recalled too, the
  // notification goes away.
  await recall('Bring bowls')
  await expect
    .poll(() => shownNotifications(worker))
    .toEqual(['Apt 4B | Ana recalled a message. | /files/ready/ana.png'])
  await recall('I owe Chloe 50')
  await expect.poll(() => shownNotifications(worker)).toEqual([])
})

test('tells users who were removed from a group while away, and its notifications no longer open it', async ({
  browser,
  context,
  page,
}) => {
  await context.grantPermissions(['notifications'])
  const isRegistered = pushRegistration(page)
  await signIn(page, 'ben@zorvi.test')
  await isRegistered
  const worker = await workerOf(page)
  const ana = await browser.newPage()
  await signIn(ana)
  // Expects the sender's list to be open and no notification to be showing. It returns to the list
  // afterwards, because `removeBen` reads the group's row there.
  const sendTo = async (group: string, text: string) => {
    await row(ana, group).click()
    await sendMessage(ana, text)
    await expect.poll(() => shownNotifications(worker)).toHaveLength(1)
    await ana.goBack()
    await expect(conversation(ana)).toHaveCount(0)
  }
  const removalNotice = 'You have been removed from the group chat.'

  await setVisibility(page, 'hidden')
  await sendTo('Apt 4B', 'Who is in?')
  await removeBen(ana, 'Apt 4B')
  await expect.poll(() => shownNotifications(worker)).toEqual([])
  // Longer than a toast is visible.
  await page.waitForTimeout(4000)
  await setVisibility(page, 'visible')
  await expect(page.getByText(`Apt 4B: ${removalNotice}`)).toBeVisible()

  await setVisibility(page, 'hidden')
  await sendTo('Lisbon in May', 'Tickets!')
  // Closed before the removal, so no page is open that could learn of it and remove the
  // notification. The tap therefore hits a notification for a group that the user is no longer in.
  await page.close()
  await removeBen(ana, 'Lisbon in May')
  await tapNotification(worker)
  const reopened = await context.newPage()
  // Waits from the start, because the toast disappears after a few seconds.
  const toast = reopened.getByText(`Lisbon in May: ${removalNotice}`).waitFor()
  await reopened.goto('/')
  await toast
  await expect(conversation(reopened)).toHaveCount(0)
  // Waits for a remaining group first, because the absence of the other one would also hold before
  // the list has loaded.
  await expect(row(reopened, 'Sunday Supper')).toBeVisible()
  await expect(row(reopened, 'Lisbon in May')).toHaveCount(0)
})

test.describe('with push messages', () => {
  test.use({ permissions: ['notifications'] })

  test('shows no notification for an open chat, and tapping one opens its chat once, even if the app was closed or signed out', async ({
    page,
    context,
    demoBackend,
  }) => {
    const isRegistered = pushRegistration(page)
    await signIn(page, 'chloe@zorvi.test')
    await isRegistered
    const worker = await workerOf(page)
    const imGroupId = await row(page, 'Sunday Supper').getAttribute('data-id')

    // Delivers push messages like the browser's push service.
    const blank = await context.newPage()
    // Attached to a blank page, so the session outlives the app's pages, which are closed below.
    const devTools = await context.newCDPSession(blank)
    // The listener is added before the domain is enabled, so the first report isn't missed. Later
    // reports change nothing, because a promise resolves only once.
    const registrationId = new Promise<string>((resolve) =>
      devTools.on('ServiceWorker.workerRegistrationUpdated', ({ registrations }) => {
        const registration = registrations.find(({ scopeURL }) => scopeURL.startsWith(demoBackend.url))
        if (registration) resolve(registration.registrationId)
      }),
    )
    await devTools.send('ServiceWorker.enable')
    // By default, each push gets a new random ID and so counts as a new message. Passing the same
    // ID twice makes the second push an update of the first. `bundle` is encoded separately, as a
    // string inside the outer JSON.
    const push = async (body = 'Ana: Soup!', messageId: string = crypto.randomUUID()) =>
      devTools.send('ServiceWorker.deliverPushMessage', {
        origin: demoBackend.url,
        registrationId: await registrationId,
        data: JSON.stringify({
          messageId,
          data: { type: 'tazuri', bundle: JSON.stringify({ groupId: imGroupId }) },
          notification: { title: 'Sunday Supper', body },
        }),
      })

    // No notification is shown while the conversation is open.
    await page.bringToFront()
    // The blank page was opened last, so the worker has to see the app's page as visible again
    // before the push.
    await expect.poll(() => hasVisiblePage(worker)).toBe(true)
    await row(page, 'Sunday Supper').click()
    await expect(conversation(page)).toContainText('Doors open at 7')
    // Leaves a mark when the worker contacts the page. Without it, an empty list of notifications
    // could just mean that the push has not arrived yet.
    await page.evaluate(() => {
      navigator.serviceWorker.addEventListener('message', () => document.body.setAttribute('data-told', ''))
    })
    await push()
    await page.locator('[data-told]').waitFor({ state: 'attached' })
    // The first message is only handled after the code for it has loaded.
    await page.waitForTimeout(1000)
    expect(await shownNotifications(worker)).toEqual([])
    await page.goBack()
    await expect(conversation(page)).toHaveCount(0)
    await push()
    await expect
      .poll(() => shownNotifications(worker))
      .toEqual(['Sunday Supper | Ana: Soup! | /icons/icon-192.png'])
    await row(page, 'Sunday Supper').click()
    await expect.poll(() => shownNotifications(worker)).toEqual([])

    await page.close()
    await push('Ana: Soap!', 'taken back')
    await expect.poll(() => shownNotifications(worker)).toHaveLength(1)
    // The repeated ID replaces the text without raising the count, so the title has no `(2)`.
    await push('Ana recalled a message.', 'taken back')
    const recallNotice = 'Sunday Supper | Ana recalled a message. | /icons/icon-192.png'
    await expect.poll(() => shownNotifications(worker)).toEqual([recallNotice])
    await tapNotification(worker)
    const reopened = await context.newPage()
    await reopened.goto('/')
    await conversation(reopened).getByText('Doors open at 7').waitFor()
    // The tapped chat may be opened just once. After going back, a reload has to stay on the list.
    await reopened.goBack()
    await reopened.reload()
    await row(reopened, 'Sunday Supper').waitFor()
    await expect(conversation(reopened)).toHaveCount(0)

    await reopened.close()
    // The second arrives while the first is still being shown.
    await Promise.all([push(), push()])
    await expect
      .poll(() => shownNotifications(worker))
      .toEqual(['Sunday Supper (2) | Ana: Soup! | /icons/icon-192.png'])
    await tapNotification(worker)
    const signedOut = await context.newPage()
    // Removes the login before the app starts, as if the user had been signed out. The mark in
    // `sessionStorage` survives reloads of this tab, so a new login is kept. The chat from the tap
    // has to open after signing in.
    await signedOut.addInitScript(() => {
      // Only at the first load, so that the user can sign in again.
      if (!sessionStorage.length) localStorage.removeItem('zorvi.loginData')
      sessionStorage.setItem('isSignedOut', 'true')
    })
    await signInByForm(signedOut, 'chloe@zorvi.test')
    await conversation(signedOut).getByText('Doors open at 7').waitFor()
  })
})
