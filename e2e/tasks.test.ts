/*
 * Checks that the chat and the task page follow a task of the assistant to its end, whether it
 * succeeds, fails or is interrupted. `askAssistant` sends the question and returns the chat's
 * locator without waiting for an answer, so the tests can watch the task while it runs. Each entry
 * in `interruptions` yields one test with the same steps.
 */
import type { Page } from '@playwright/test'
import type { DemoBackend } from './DemoBackend'
import { signIn } from './signIn'
import { expect, test } from './test'

/** The demo assistant takes its time if the question contains "(slow)", and fails if it contains "(fail)". */
async function askAssistant(page: Page, question: string) {
  const chat = page.locator('[data-route="/GroupChatMessagePage"]')
  // `isVisible` answers at once instead of waiting, so the page must have settled before this is
  // called. `signIn` ensures that by waiting for the home page.
  if (!(await chat.isVisible())) await page.getByText('Lisbon in May').first().tap()
  await chat.getByRole('button', { name: '@Zorvi' }).tap()
  // Types key by key, because `fill` would replace anything that the tap on the mention button has
  // put into the field.
  await chat.getByRole('textbox').pressSequentially(question)
  await chat.getByRole('button', { name: 'Send' }).tap()
  return chat
}

type Action = (page: Page, demoBackend: DemoBackend) => Promise<void>

/**
 * The name becomes part of the test's title. `recover` has to undo exactly what `interrupt` did.
 */
const interruptions: [name: string, interrupt: Action, recover: Action][] = [
  [
    'a network failure',
    (page) => page.context().setOffline(true),
    (page) => page.context().setOffline(false),
  ],
  [
    'a restart of the back end',
    (_, demoBackend) => demoBackend.stop(),
    (_, demoBackend) => demoBackend.start(),
  ],
]

for (const [name, interrupt, recover] of interruptions) {
  test(`shows a task’s progress to the end, despite ${name} in the middle`, async ({ page, demoBackend }) => {
    await signIn(page)
    const chat = await askAssistant(page, 'slides about night trains (slow)')
    await chat.getByText('AI Slides task in progress...').tap()

    const tasks = page.locator('[data-route="/TaskSourcePage"]')
    await tasks.getByText(/AI Slides for \d+ seconds/).tap()
    // Once a first step is visible, the task is certainly under way, so the interruption really
    // comes in the middle.
    await expect(tasks.getByText('The story in a nutshell')).toBeVisible()
    await interrupt(page, demoBackend)
    // Recovering only after the app has noticed the interruption makes sure that it has to
    // reconnect.
    await expect(tasks.getByText('Retrieving...')).toBeVisible()
    await recover(page, demoBackend)

    await expect(tasks.getByRole('heading', { name: 'Putting the slides in order' })).toBeVisible()
    await expect(tasks.getByText('Retrieving...')).toHaveCount(0)
    const titles = await tasks.locator('section h2').allTextContents()
    // Steps that arrive again after reconnecting must not be listed twice. A `Set` drops
    // repetitions, so the titles A, B, A would be compared with A, B and fail.
    expect(titles).toEqual([...new Set(titles)])

    await page.goBack()
    await expect(chat.getByText(/in progress/)).toHaveCount(0)
    await expect(chat.getByText('Night trains', { exact: true }).last()).toBeVisible()
  })
}

test('a failed task is no longer shown as in progress', async ({ page }) => {
  await signIn(page)
  const chat = await askAssistant(page, 'draw a lighthouse (fail)')
  // The failure is awaited first. Before the task has started, nothing is in progress either, and
  // the next check would pass too early.
  await expect(chat.getByText(/failed/).last()).toBeVisible()
  await expect(chat.getByText(/in progress/)).toHaveCount(0)
})

test('with reduced motion, steps collapse and sizes change without a transition', async ({ page }) => {
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await signIn(page)
  const chat = await askAssistant(page, 'slides about night trains (slow)')
  await chat.getByText('AI Slides task in progress...').tap()
  const tasks = page.locator('[data-route="/TaskSourcePage"]')
  const card = tasks.getByText(/AI Slides for \d+ seconds/)
  const step = tasks.getByText('The story in a nutshell')
  await card.tap()
  await expect(step).toBeVisible()
  await card.tap()
  await expect(step).toHaveCount(0)

  // Both widths are set and read within one call, leaving a transition no time to advance. With
  // one, the second reading would still be near 300px instead of 200px.
  const widths = await tasks.evaluate((element) =>
    ['300px', '200px'].map((width) => {
      element.style.width = width
      return getComputedStyle(element).width
    }),
  )
  expect(widths).toEqual(['300px', '200px'])
})
