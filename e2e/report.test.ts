import type { Page } from '@playwright/test'
import { signIn } from './signIn'
import { expect, test } from './test'
import { touchGestures } from './touchGestures'

async function askForReport(page: Page, topic: string) {
  await signIn(page)
  await page.getByText('Lisbon in May').first().tap()
  const talk = page.locator('[data-route="/GroupChatMessagePage"]')
  await talk.getByRole('button', { name: '@Zorvi' }).tap()
  await talk.getByRole('textbox').pressSequentially(`research ${topic}`)
  await talk.getByRole('button', { name: 'Send' }).tap()
  return {
    card: talk.getByText(topic, { exact: true }),
    report: page.locator('[data-route="/ReportDetailPage"]'),
  }
}

test('a report is asked for, opened and read, with its pictures and sources', async ({ page, context }) => {
  const { card, report } = await askForReport(page, 'Night trains')
  await card.tap()
  await expect(report.getByRole('heading', { name: 'Night trains' })).toBeVisible()
  await expect(report.getByRole('heading', { name: 'In short' })).toBeVisible()

  const source = report.getByRole('link').first()
  const name = await source.textContent()
  const opening = context.waitForEvent('page')
  await source.tap()
  const other = await opening
  await expect(other.getByRole('heading', { name: name! })).toBeVisible()
  await other.close()

  // It is only asked for once it is near.
  const picture = report.locator('figure').first()
  await picture.scrollIntoViewIfNeeded()
  await picture.locator('img').tap()
  await expect(page.locator('[data-route="/ImageBrowseEditWidget"] img').first()).toBeVisible()
  await page.goBack()

  await report.getByText('A minute of calm').scrollIntoViewIfNeeded()
  const film = report.locator('video')
  await expect.poll(() => film.evaluate((film: HTMLVideoElement) => film.duration)).toBe(6)

  // The phone has stopped the app: one reads on where one was.
  await page.reload()
  await expect(report.getByText('A minute of calm')).toBeInViewport()

  // The outline of the slides scrolls by itself, and then lets the finger go on.
  const slides = report.locator('section', { hasText: /^view/i }).last()
  const { move } = await touchGestures(page)
  await expect(async () => {
    await slides.scrollIntoViewIfNeeded()
    await move([
      [200, 600],
      [200, 250],
    ])
    const left = await slides.evaluate((box) => {
      while (box.parentElement && getComputedStyle(box).overflowY !== 'auto') box = box.parentElement
      return box.scrollHeight - box.clientHeight - box.scrollTop
    })
    expect(left).toBeLessThan(2)
  }).toPass()
  await report.getByRole('button', { name: 'Back' }).tap()
  await expect(report).toHaveCount(0)
  await expect(card).toBeVisible()
})

test('what is missing from a report can be asked for again, and harms nothing else', async ({ page }) => {
  // Its parts are to come from the network, which the test breaks.
  const isPart = /get_report_content|\.mp4$|pictures\/.*0\.jpg$/
  await page.context().route(isPart, (route) => route.abort())
  const { card, report } = await askForReport(page, 'Coffee')
  await card.tap()
  await expect(report.getByText('Content Failed To Load')).toBeVisible()
  await expect(report.getByRole('heading', { name: 'Coffee' })).toBeVisible()

  // The pictures and the film stay away without a moment's pause.
  await page.context().route(/\.mp4$|pictures\/.*0\.jpg$/, (route) => route.abort())
  await page.context().unroute(isPart)
  await report.getByRole('button', { name: 'Retry' }).tap()
  await expect(report.getByRole('heading', { name: 'In short' })).toBeVisible()
  // A picture is only asked for once it is near.
  await report.locator('blockquote').first().scrollIntoViewIfNeeded()
  await expect(report.locator('figure')).toHaveCount(4)

  const film = report.locator('figure', { hasText: 'A minute of calm' })
  await film.scrollIntoViewIfNeeded()
  await expect(film.getByText('Content Failed To Load')).toBeVisible()
  await page.context().unrouteAll()
  await film.getByRole('button', { name: 'Retry' }).tap()
  await expect(film.locator('video')).toBeVisible()

  for (const isOffline of [true, false]) await page.context().setOffline(isOffline)
  await expect(report.locator('figure')).toHaveCount(5)
})
