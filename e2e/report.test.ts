/*
 * Asks the assistant for a report in a chat, then reads it like a person would, once with
 * everything available and once with parts that fail. Both tests start with `askForReport`, which
 * leaves the chat open and returns locators for the report's card and page. The first goes through
 * sources, images, video, a reload and nested scrolling. The second blocks some URLs before asking
 * and releases them step by step, to see each part recover separately.
 */
import type { Page } from '@playwright/test'
import { signIn } from './signIn'
import { expect, test } from './test'
import { touchGestures } from './touchGestures'

/**
 * The locators are evaluated only when used, so `report` can be returned before its page exists.
 * Routes that should affect the report have to be added before this call.
 */
async function askForReport(page: Page, topic: string) {
  await signIn(page)
  await page.getByText('Lisbon in May').first().tap()
  const chat = page.locator('[data-route="/GroupChatMessagePage"]')
  await chat.getByRole('button', { name: '@Zorvi' }).tap()
  await chat.getByRole('textbox').pressSequentially(`research ${topic}`)
  await chat.getByRole('button', { name: 'Send' }).tap()
  return {
    card: chat.getByText(topic, { exact: true }),
    report: page.locator('[data-route="/ReportDetailPage"]'),
  }
}

test('a report by the assistant opens with its images, videos and sources, and reopens at the same position', async ({
  page,
  context,
}) => {
  const { card, report } = await askForReport(page, 'Night trains')
  await card.tap()
  await expect(report.getByRole('heading', { name: 'Night trains' })).toBeVisible()
  await expect(report.getByRole('heading', { name: 'In short' })).toBeVisible()

  const source = report.getByRole('link').first()
  const name = await source.textContent()
  // Starts waiting before the tap, because the new tab could open before a later call listens.
  const newTab = context.waitForEvent('page')
  await source.tap()
  const sourcePage = await newTab
  await expect(sourcePage.getByRole('heading', { name: name! })).toBeVisible()
  await sourcePage.close()

  // Images are lazy-loaded.
  const image = report.locator('figure').first()
  await image.scrollIntoViewIfNeeded()
  await image.locator('img').tap()
  await expect(page.locator('[data-route="/ImageBrowseEditWidget"] img').first()).toBeVisible()
  await page.goBack()

  await report.getByText('A minute of calm').scrollIntoViewIfNeeded()
  const video = report.locator('video')
  // The duration is NaN until the video's metadata has loaded, hence the poll.
  await expect.poll(() => video.evaluate((video: HTMLVideoElement) => video.duration)).toBe(6)

  // After the phone has killed the app, the report reopens at the same position.
  await page.reload()
  await expect(report.getByText('A minute of calm')).toBeInViewport()

  // The outline of the slides scrolls separately, and at its end, the swipe scrolls the page.
  const slides = report.locator('section', { hasText: /^view/i }).last()
  const { move } = await touchGestures(page)
  await expect(async () => {
    await slides.scrollIntoViewIfNeeded()
    // Moves the finger up by 350 pixels. One swipe may not reach the end, so the whole block is
    // repeated.
    await move([
      [200, 600],
      [200, 250],
    ])
    // Climbs from the section to the nearest element that scrolls vertically, or to the root, and
    // measures what is left below. With a height of 2000, a visible part of 800 and a position of
    // 1199.5, that is 0.5. Positions can be fractional, so anything under 2 counts as the end.
    const remainingScroll = await slides.evaluate((scroller) => {
      while (scroller.parentElement && getComputedStyle(scroller).overflowY !== 'auto')
        scroller = scroller.parentElement
      return scroller.scrollHeight - scroller.clientHeight - scroller.scrollTop
    })
    expect(remainingScroll).toBeLessThan(2)
  }).toPass()
  await report.getByRole('button', { name: 'Back' }).tap()
  await expect(report).toHaveCount(0)
  await expect(card).toBeVisible()
})

test('parts of a report that fail to load can be retried, and don’t affect the rest', async ({ page }) => {
  // Parts of the report that fail to load.
  const failingUrls = /get_report_content|\.mp4$|pictures\/.*0\.jpg$/
  await page.context().route(failingUrls, (route) => route.abort())
  const { card, report } = await askForReport(page, 'Coffee')
  await card.tap()
  await expect(report.getByText('Content Failed To Load')).toBeVisible()
  await expect(report.getByRole('heading', { name: 'Coffee' })).toBeVisible()

  // Added before the other route is removed, so that images and videos keep failing without interruption.
  await page.context().route(/\.mp4$|pictures\/.*0\.jpg$/, (route) => route.abort())
  await page.context().unroute(failingUrls)
  await report.getByRole('button', { name: 'Retry' }).tap()
  await expect(report.getByRole('heading', { name: 'In short' })).toBeVisible()
  // Images are lazy-loaded.
  await report.locator('blockquote').first().scrollIntoViewIfNeeded()
  // The picture that fails has no figure, so there are four for now. The last line of the test
  // expects the fifth.
  await expect(report.locator('figure')).toHaveCount(4)

  const video = report.locator('figure', { hasText: 'A minute of calm' })
  await video.scrollIntoViewIfNeeded()
  await expect(video.getByText('Content Failed To Load')).toBeVisible()
  // Lets the video and the picture through. Only the video is retried by hand.
  await page.context().unrouteAll()
  await video.getByRole('button', { name: 'Retry' }).tap()
  await expect(video.locator('video')).toBeVisible()

  // Going offline and back triggers an `online` event, after which the missing picture has to
  // appear without a tap or a reload.
  for (const isOffline of [true, false]) await page.context().setOffline(isOffline)
  await expect(report.locator('figure')).toHaveCount(5)
})
