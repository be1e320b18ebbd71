import type { Page } from '@playwright/test'
import type { DemoBackend } from './DemoBackend'
import { signIn } from './signIn'
import { expect, test } from './test'

async function askAssistant(page: Page, question: string) {
  const talk = page.locator('[data-route="/GroupChatMessagePage"]')
  if (!(await talk.isVisible())) await page.getByText('Lisbon in May').first().tap()
  await talk.getByRole('button', { name: '@Zorvi' }).tap()
  await talk.getByRole('textbox').pressSequentially(question)
  await talk.getByRole('button', { name: 'Send' }).tap()
  return talk
}

type Step = (page: Page, standIn: DemoBackend) => Promise<void>

const interruptions: [what: string, act: Step, mend: Step][] = [
  [
    'the network is gone',
    (page) => page.context().setOffline(true),
    (page) => page.context().setOffline(false),
  ],
  ['the back end is started anew', (_, standIn) => standIn.stop(), (_, standIn) => standIn.start()],
]

for (const [what, act, mend] of interruptions) {
  test(`the work on a task can be watched to its end, though ${what} in the middle`, async ({
    page,
    demoBackend,
  }) => {
    await signIn(page)
    const talk = await askAssistant(page, 'slides about night trains (slow)')
    await talk.getByText('AI Slides task in progress...').tap()

    const tasks = page.locator('[data-route="/TaskSourcePage"]')
    await tasks.getByText(/AI Slides for \d+ seconds/).tap()
    await expect(tasks.getByText('The story in a nutshell')).toBeVisible()
    await act(page, demoBackend)
    await expect(tasks.getByText('Retrieving...')).toBeVisible()
    await mend(page, demoBackend)

    await expect(tasks.getByRole('heading', { name: 'Putting the slides in order' })).toBeVisible()
    await expect(tasks.getByText('Retrieving...')).toHaveCount(0)
    const titles = await tasks.locator('section h2').allTextContents()
    expect(titles).toEqual([...new Set(titles)])

    await page.goBack()
    await expect(talk.getByText(/in progress/)).toHaveCount(0)
    await expect(talk.getByText('Night trains', { exact: true }).last()).toBeVisible()
  })
}

test('a task that came to nothing is no longer in progress', async ({ page }) => {
  await signIn(page)
  const talk = await askAssistant(page, 'draw a lighthouse (fail)')
  await expect(talk.getByText(/failed/).last()).toBeVisible()
  await expect(talk.getByText(/in progress/)).toHaveCount(0)
})

test('whoever wants less motion sees at once what changes, and nothing of what was folded away', async ({
  page,
}) => {
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await signIn(page)
  const talk = await askAssistant(page, 'slides about night trains (slow)')
  await talk.getByText('AI Slides task in progress...').tap()
  const tasks = page.locator('[data-route="/TaskSourcePage"]')
  const card = tasks.getByText(/AI Slides for \d+ seconds/)
  const step = tasks.getByText('The story in a nutshell')
  await card.tap()
  await expect(step).toBeVisible()
  await card.tap()
  await expect(step).toHaveCount(0)

  const widths = await tasks.evaluate((element) =>
    ['300px', '200px'].map((width) => {
      element.style.width = width
      return getComputedStyle(element).width
    }),
  )
  expect(widths).toEqual(['300px', '200px'])
})
