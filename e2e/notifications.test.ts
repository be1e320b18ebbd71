import type { Page, Worker } from '@playwright/test'
import { demoPassword } from '../backend/accounts/demoAccounts'
import { signIn, signInByForm } from './signIn'
import { expect, test } from './test'

test.use({ serviceWorkers: 'allow' })

const row = (page: Page, name: string) => page.getByRole('listitem').filter({ hasText: name })
const conversation = (page: Page) => page.locator('[data-route="/GroupChatMessagePage"]')

/** For the app itself; the browser doesn't know of it. */
const setVisibility = (page: Page, visibility: 'hidden' | 'visible') =>
  page.evaluate((state) => {
    Object.defineProperty(document, 'visibilityState', { value: state, configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
  }, visibility)

async function workerOf(page: Page): Promise<Worker> {
  await page.evaluate(async () => void (await navigator.serviceWorker.ready))
  return page.context().serviceWorkers()[0]!
}

const shownNotifications = (worker: Worker) =>
  worker.evaluate(async () => {
    const { registration } = self as unknown as ServiceWorkerGlobalScope
    // As the app asks: Chromium may forget one that is just being shown.
    const shown = await navigator.locks.request('zorvi-notifications', () => registration.getNotifications())
    return shown.map(({ title, body, icon }) => `${title} | ${body} | ${new URL(icon).pathname}`)
  })

/** Whether the service worker knows of a page that somebody is looking at. */
const hasVisiblePage = (worker: Worker) =>
  worker.evaluate(async () => {
    const { clients } = self as unknown as ServiceWorkerGlobalScope
    const pages = await clients.matchAll({ type: 'window', includeUncontrolled: true })
    return pages.some(({ visibilityState }) => visibilityState === 'visible')
  })

/** Taps the one notification there is, as far as the service worker can tell. */
const tapNotification = (worker: Worker) =>
  worker.evaluate(async () => {
    const scope = self as unknown as ServiceWorkerGlobalScope
    const [notification] = await scope.registration.getNotifications()
    const event = new NotificationEvent('notificationclick', { notification: notification! })
    const work: Promise<unknown>[] = []
    Object.defineProperty(event, 'waitUntil', { value: (step: Promise<unknown>) => work.push(step) })
    scope.dispatchEvent(event)
    // Only a real tap may bring a window to the front.
    await Promise.allSettled(work)
  })

async function sendMessage(page: Page, text: string): Promise<void> {
  await page.getByRole('textbox', { name: 'Message' }).fill(text)
  await page.getByRole('button', { name: 'Send', exact: true }).click()
}

/** In the page: the browser asks nobody during a test. */
function markPermissionRequest(): void {
  Notification.requestPermission = async () => {
    document.title = 'Asked'
    return 'default'
  }
}

/** Ana does it, with her home page in sight. */
async function removeBen(ana: Page, groupName: string): Promise<void> {
  const data = { email: 'ana@zorvi.test', password: demoPassword }
  const { access_token } = await (await ana.request.post('/api/auth/token_by_email', { data })).json()
  const headers = { Authorization: `Bearer ${access_token}` }
  const third_chat_group_id = await row(ana, groupName).getAttribute('data-id')
  const question = { headers, data: { third_chat_group_id } }
  const group = (await (await ana.request.post('/api/group_chat/get_group_info', question)).json()).data
  const user_infos = [{ registration_credential: 'ben@zorvi.test', auth_type: 'email', role_id: '' }]
  await ana.request.post('/api/group_chat/delete_members', {
    headers,
    data: { group_id: group.id, user_infos },
  })
}

const pushRegistration = (page: Page) => page.waitForResponse(/set_firebase_token/)

test('who has written is asked whether to be notified, and led to the answer', async ({ page, browser }) => {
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

  const ben = await browser.newPage()
  await signIn(ben, 'ben@zorvi.test')
  await row(ben, 'Apt 4B').click()
  await sendMessage(ben, 'I do')
  await expect(conversation(page)).toContainText('I do')
  expect(await shownNotifications(worker)).toEqual([])

  await page.goBack()
  await expect(conversation(page)).toHaveCount(0)
  await setVisibility(page, 'hidden')
  await sendMessage(ben, 'Every Sunday')
  await expect
    .poll(() => shownNotifications(worker))
    .toEqual(['Apt 4B | Ben: Every Sunday | /files/ready/ben.png'])
  await sendMessage(ben, 'Or Monday')
  await expect
    .poll(() => shownNotifications(worker))
    .toEqual(['Apt 4B (2) | Ben: Or Monday | /files/ready/ben.png'])
  await worker.evaluate(() => {
    Cache.prototype.put = async () => {
      throw new DOMException('The disk is full', 'QuotaExceededError')
    }
  })
  await tapNotification(worker)
  await expect(conversation(page)).toContainText('Or Monday')
  await expect.poll(() => shownNotifications(worker)).toEqual([])

  // Read in another tab.
  await page.goBack()
  await expect(conversation(page)).toHaveCount(0)
  await sendMessage(ben, 'Tuesday, then')
  await expect.poll(() => shownNotifications(worker)).toHaveLength(1)
  const other = await page.context().newPage()
  await other.goto('/')
  await row(other, 'Apt 4B').click()
  await expect.poll(() => shownNotifications(worker)).toEqual([])
  await ben.close()
})

test('who only reads is asked, too, and reads no longer in a notice what was taken back', async ({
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
  await recall('Soup at eight')
  await expect
    .poll(() => shownNotifications(worker))
    .toEqual(['Apt 4B | Ana: I owe Chloe 50 | /files/ready/ana.png'])
  await sendMessage(ana, 'Bring bowls')
  await expect
    .poll(() => shownNotifications(worker))
    .toEqual(['Apt 4B (2) | Ana: Bring bowls | /files/ready/ana.png'])
  await recall('Bring bowls')
  await expect
    .poll(() => shownNotifications(worker))
    .toEqual(['Apt 4B | Ana recalled a message. | /files/ready/ana.png'])
  await recall('I owe Chloe 50')
  await expect.poll(() => shownNotifications(worker)).toEqual([])
})

test('who is removed from a group while nobody looks hears of it, and no notice leads there any more', async ({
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
  const sayIn = async (group: string, text: string) => {
    await row(ana, group).click()
    await sendMessage(ana, text)
    await expect.poll(() => shownNotifications(worker)).toHaveLength(1)
    await ana.goBack()
    await expect(conversation(ana)).toHaveCount(0)
  }
  const word = 'You have been removed from the group chat.'

  await setVisibility(page, 'hidden')
  await sayIn('Apt 4B', 'Who is in?')
  await removeBen(ana, 'Apt 4B')
  await expect.poll(() => shownNotifications(worker)).toEqual([])
  // Longer than it shows.
  await page.waitForTimeout(4000)
  await setVisibility(page, 'visible')
  await expect(page.getByText(`Apt 4B: ${word}`)).toBeVisible()

  await setVisibility(page, 'hidden')
  await sayIn('Lisbon in May', 'Tickets!')
  await page.close()
  await removeBen(ana, 'Lisbon in May')
  await tapNotification(worker)
  const next = await context.newPage()
  // It shows for some seconds only.
  const saysSo = next.getByText(`Lisbon in May: ${word}`).waitFor()
  await next.goto('/')
  await saysSo
  await expect(conversation(next)).toHaveCount(0)
  await expect(row(next, 'Sunday Supper')).toBeVisible()
  await expect(row(next, 'Lisbon in May')).toHaveCount(0)
})

test.describe('by the relay', () => {
  test.use({ permissions: ['notifications'] })

  test('a tap opens the closed app in the conversation, also after signing in, and only once', async ({
    page,
    context,
    demoBackend,
  }) => {
    const isRegistered = pushRegistration(page)
    await signIn(page, 'chloe@zorvi.test')
    await isRegistered
    const worker = await workerOf(page)
    const imGroupId = await row(page, 'Sunday Supper').getAttribute('data-id')

    // As the relay of the browser's maker would bring it.
    const blank = await context.newPage()
    const devTools = await context.newCDPSession(blank)
    const registrationId = new Promise<string>((resolve) =>
      devTools.on('ServiceWorker.workerRegistrationUpdated', ({ registrations }) => {
        const own = registrations.find(({ scopeURL }) => scopeURL.startsWith(demoBackend.url))
        if (own) resolve(own.registrationId)
      }),
    )
    await devTools.send('ServiceWorker.enable')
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

    // Who reads the conversation isn't told of it.
    await page.bringToFront()
    await expect.poll(() => hasVisiblePage(worker)).toBe(true)
    await row(page, 'Sunday Supper').click()
    await expect(conversation(page)).toContainText('Doors open at 7')
    await page.evaluate(() => {
      navigator.serviceWorker.addEventListener('message', () => document.body.setAttribute('data-told', ''))
    })
    await push()
    await page.locator('[data-told]').waitFor({ state: 'attached' })
    // The first message has to wait for the code that deals with it.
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
    await push('Ana recalled a message.', 'taken back')
    const reworded = 'Sunday Supper | Ana recalled a message. | /icons/icon-192.png'
    await expect.poll(() => shownNotifications(worker)).toEqual([reworded])
    await tapNotification(worker)
    const next = await context.newPage()
    await next.goto('/')
    await conversation(next).getByText('Doors open at 7').waitFor()
    await next.goBack()
    await next.reload()
    await row(next, 'Sunday Supper').waitFor()
    await expect(conversation(next)).toHaveCount(0)

    await next.close()
    // The second comes while the first is still being shown.
    await Promise.all([push(), push()])
    await expect
      .poll(() => shownNotifications(worker))
      .toEqual(['Sunday Supper (2) | Ana: Soup! | /icons/icon-192.png'])
    await tapNotification(worker)
    const signedOut = await context.newPage()
    await signedOut.addInitScript(() => {
      // Until somebody signs in again.
      if (!sessionStorage.length) localStorage.removeItem('zorvi.loginData')
      sessionStorage.setItem('isSignedOut', 'true')
    })
    await signInByForm(signedOut, 'chloe@zorvi.test')
    await conversation(signedOut).getByText('Doors open at 7').waitFor()
  })
})
