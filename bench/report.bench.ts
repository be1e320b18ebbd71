/*
 * Compares the CPU time for opening a short and a very long report, to check that the first screen
 * hardly depends on the length. It signs in, has the chat produce a report card, and then opens
 * that card again and again with generated content. The content is passed through `window.report`,
 * which the replaced `fetch` reads. Both live in the loaded page, so the steps in between must not
 * reload it.
 */
import type { Locator, Page } from '@playwright/test'
import { signIn } from '../e2e/signIn'
import type { Benchmark } from './Benchmark'
import { cpuTimeOnPhone } from './cpuTimeOnPhone'
import { measureMedians } from './median'

/** Opening a report of normal length and a very long one. */
export const benchmark: Benchmark = async ({ newContext, demoBackend }) => {
  const phone = await newContext()
  const page = await phone.newPage()
  await signIn(page)
  await page.getByText('Lisbon in May').first().click()
  const chat = page.locator('[data-route="/GroupChatMessagePage"]')
  await chat.getByRole('button', { name: '@Zorvi' }).click()
  await chat.getByRole('textbox').pressSequentially('research Night trains')
  await chat.getByRole('button', { name: 'Send', exact: true }).click()
  const card = chat.getByText('Night trains', { exact: true })
  await card.waitFor()

  await fakeReportResponse(page)
  const openReport = async (wordCount: number, imageCount: number) => {
    // Has to be set before the click, since the replaced `fetch` reads it when the report is
    // requested.
    await page.evaluate(
      (report) => Object.assign(window, { report }),
      createReport(wordCount, imageCount, demoBackend.url),
    )
    const cpuMs = await cpuTimeOnPhone(page, () => showFirstScreen(card))
    // Lets work that goes on after the first screen finish outside the measured time, so that it
    // doesn't slow the next opening.
    await page.waitForTimeout(3000)
    return cpuMs
  }
  /** Passes the result of `openReport` on. */
  const closeReport = async <T>(result: T) => {
    await page.evaluate(() => history.back())
    // The next opening waits for a heading on this route, and would end at once if the old page
    // were still there.
    await page.locator('[data-route="/ReportDetailPage"]').waitFor({ state: 'detached' })
    return result
  }
  // Results are dropped: these openings warm up code and caches, which would otherwise burden the
  // first measured round.
  for (let run = 0; run < 2; run++) await openReport(30_000, 60).then(closeReport)
  const [shortTime, longTime] = await measureMedians(9, async () => [
    // Hardly any report has fewer images.
    await openReport(500, 3).then(closeReport),
    await openReport(30_000, 60).then(closeReport),
  ])
  return [
    { name: 'CPU time until a report of 500 words is shown', value: shortTime, unit: 'ms' },
    { name: 'CPU time for 30,000 words and 60 images', value: longTime, unit: 'ms' },
    { name: 'Ratio, 30,000 to 500 words', value: longTime / shortTime, unit: '×', limit: 1.2 },
  ]
}

const sentence =
  'The slow train along the coast is often the most beautiful one, and now and then the faster one too.'

function createReport(wordCount: number, imageCount: number, origin: string): string {
  // The sentence has 20 words and is used five times per paragraph, so 500 words give 5 paragraphs
  // and 30,000 give 300.
  const paragraphCount = Math.round(wordCount / 100)
  const imageUrls = Array.from(
    { length: imageCount },
    (_, index) => `${origin}/files/assistant/city.webp?${index}`,
  )
  // Spreads the images evenly: 3 images in 5 paragraphs give the indexes 0, 0, 1, 1, 2, so new
  // ones appear in paragraphs 0, 2 and 4. Paragraph -1 gives -1, which makes the first image count
  // as new.
  const imageIndexAt = (paragraph: number) => Math.floor((paragraph * imageCount) / paragraphCount)
  const parts = Array.from({ length: paragraphCount }, (_, index) => {
    const imageUrl = imageUrls[imageIndexAt(index)]
    const isNewImage = imageIndexAt(index - 1) !== imageIndexAt(index)
    // Conditions that don't hold leave `false`, which the filter removes. Paragraph 0 gets a
    // heading, which `showFirstScreen` relies on to notice the report.
    return [
      index % 4 === 0 && `## Chapter ${index / 4 + 1}`,
      index % 7 === 3 ? `- ${sentence}\n`.repeat(5) : `${sentence} `.repeat(5),
      index % 20 === 11 && '| a | b | c |\n|---|---|---|\n| one | two | three |\n| four | five | six |',
      isNewImage && `![Picture](${imageUrl} "City")`,
    ].filter(Boolean)
  })
  return JSON.stringify({
    title: 'Night trains',
    content: parts.flat().join('\n\n'),
    imgs_url: imageUrls.map((url) => ({ url, title: 'City', width: 1200, height: 800 })),
  })
}

/** Returns the report without a request, because the speed of the back end shouldn't matter. */
const fakeReportResponse = (page: Page) =>
  page.evaluate(() => {
    // Keeps the original function before it is replaced, because other requests still go through
    // it.
    const { fetch } = window
    window.fetch = async (...request) =>
      String(request[0]).endsWith('/get_report_content_from_conv_id')
        ? new Response((window as unknown as { report: string }).report)
        : fetch(...request)
  })

const showFirstScreen = (card: Locator) =>
  card.evaluate(async (card: HTMLElement) => {
    card.click()
    // Looks once per frame, so waiting adds little to the CPU time that is being measured.
    while (!document.querySelector('[data-route="/ReportDetailPage"] h2')) {
      await new Promise(requestAnimationFrame)
    }
    // Continues in a later task, so that the frame with the heading can be rendered within the
    // measurement.
    await new Promise((resolve) => setTimeout(resolve))
  })
