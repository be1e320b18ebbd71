import type { Locator, Page } from '@playwright/test'
import { signIn } from '../e2e/signIn'
import type { Benchmark } from './Benchmark'
import { cpuTimeOf } from './cpuTimeOf'
import { medians } from './median'

/** Reports of the usual and of an unusual length, at a phone’s pace. */
export const benchmark: Benchmark = async ({ newContext, demoBackend }) => {
  const phone = await newContext()
  const page = await phone.newPage()
  await signIn(page)
  await page.getByText('Lisbon in May').first().click()
  const talk = page.locator('[data-route="/GroupChatMessagePage"]')
  await talk.getByRole('button', { name: '@Zorvi' }).click()
  await talk.getByRole('textbox').pressSequentially('research Night trains')
  await talk.getByRole('button', { name: 'Send', exact: true }).click()
  const card = talk.getByText('Night trains', { exact: true })
  await card.waitFor()

  await fakeReportResponse(page)
  const open = async (words: number, pictures: number) => {
    await page.evaluate(
      (report) => Object.assign(window, { report }),
      createReport(words, pictures, demoBackend.url),
    )
    const cost = await cpuTimeOf(page, () => showFirstScreen(card))
    await page.waitForTimeout(3000)
    return cost
  }
  const close = async <T>(result: T) => {
    await page.evaluate(() => history.back())
    await page.locator('[data-route="/ReportDetailPage"]').waitFor({ state: 'detached' })
    return result
  }
  for (let time = 0; time < 2; time++) await open(30_000, 60).then(close)
  const [short, long] = await medians(9, async () => [
    // Hardly any report has fewer pictures.
    await open(500, 3).then(close),
    await open(30_000, 60).then(close),
  ])
  return [
    { name: 'Work for the first screen of a report of 500 words', value: short, unit: 'ms' },
    { name: 'The same with 30,000 words and 60 pictures', value: long, unit: 'ms' },
    { name: 'The second to the first', value: long / short, unit: '×', limit: 1.2 },
  ]
}

const sentence =
  'The slow train along the coast is often the most beautiful one, and now and then the faster one too.'

function createReport(words: number, pictures: number, origin: string): string {
  const paragraphs = Math.round(words / 100)
  const addresses = Array.from({ length: pictures }, (_, at) => `${origin}/files/assistant/city.webp?${at}`)
  const parts = Array.from({ length: paragraphs }, (_, at) => {
    const picture = addresses[Math.floor((at * pictures) / paragraphs)]
    const isNew = Math.floor(((at - 1) * pictures) / paragraphs) !== Math.floor((at * pictures) / paragraphs)
    return [
      at % 4 === 0 && `## Chapter ${at / 4 + 1}`,
      at % 7 === 3 ? `- ${sentence}\n`.repeat(5) : `${sentence} `.repeat(5),
      at % 20 === 11 && '| a | b | c |\n|---|---|---|\n| one | two | three |\n| four | five | six |',
      isNew && `![Picture](${picture} "City")`,
    ].filter(Boolean)
  })
  return JSON.stringify({
    title: 'Night trains',
    content: parts.flat().join('\n\n'),
    imgs_url: addresses.map((url) => ({ url, title: 'City', width: 1200, height: 800 })),
  })
}

/** How fast the back end and this machine's network are says nothing about the app. */
const fakeReportResponse = (page: Page) =>
  page.evaluate(() => {
    const { fetch } = window
    window.fetch = async (...request) =>
      String(request[0]).endsWith('/get_report_content_from_conv_id')
        ? new Response((window as unknown as { report: string }).report)
        : fetch(...request)
  })

const showFirstScreen = (card: Locator) =>
  card.evaluate(async (card: HTMLElement) => {
    card.click()
    while (!document.querySelector('[data-route="/ReportDetailPage"] h2')) {
      await new Promise(requestAnimationFrame)
    }
    await new Promise((painted) => setTimeout(painted))
  })
