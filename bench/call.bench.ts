import { chromium, type Page } from '@playwright/test'
import { demoPassword } from '../backend/accounts/demoAccounts'
import { openCallerPage, openPageWithMicrophone } from '../e2e/callers'
import type { DemoBackend } from '../e2e/DemoBackend'
import { signIn } from '../e2e/signIn'
import type { VoiceChannelTarget } from '../src/platform/rtc/VoiceChannel'
import type { Benchmark } from './Benchmark'
import { median } from './median'
import type { CallPage } from './pages/call'
import { servePage } from './servePage'

/** How soon friends hear each other, and what a large call asks of the phone. */
export const benchmark: Benchmark = async ({ demoBackend }) => {
  const first = await median(5, () => timeToSound(demoBackend))
  const eight = await loadOfEight(demoBackend)
  return [
    { name: 'From "answer" to the first sound', value: first, unit: 'ms', limit: 1000 },
    { name: 'A call of eight, against its connections alone', value: eight, unit: '×', limit: 1.3 },
  ]
}

const close = (...pages: Page[]) => Promise.all(pages.map((page) => page.context().browser()!.close()))

async function timeToSound(standIn: DemoBackend): Promise<number> {
  const ana = await openCallerPage(chromium, standIn.url, 'ana@zorvi.test', 800)
  const ben = await openCallerPage(chromium, standIn.url, 'ben@zorvi.test', 0)
  await ana.getByText('Lisbon in May').first().click()
  await ana.getByLabel('Voice', { exact: true }).click()
  await ana.getByRole('checkbox').filter({ hasText: 'Ben' }).click()
  await ana.getByText('Done (1)').click()
  await ben.getByLabel('Answer Call').waitFor()
  // Their microphone takes its time to open.
  await ana.locator('[data-speaking]').first().waitFor()
  const time = await ben.evaluate(async () => {
    const start = performance.now()
    document.querySelector<HTMLElement>('[aria-label="Answer Call"]')!.click()
    const { ears } = window as unknown as { ears: { loudestFrequency(): number } }
    while (!ears.loudestFrequency()) await new Promise((resolve) => setTimeout(resolve, 5))
    return performance.now() - start
  })
  await close(ana, ben)
  return time
}

/** Six talk; Ana joins them with the app, and an eighth with nothing but the connections. The first against the second. */
async function loadOfEight(standIn: DemoBackend): Promise<number> {
  const site = await servePage('call')
  const call = async (path: string, bearer: string, body?: object) => {
    const reply = await fetch(standIn.url + path, {
      method: body ? 'POST' : 'GET',
      headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${bearer}` },
      ...(body && { body: JSON.stringify(body) }),
    })
    return (await reply.json()) as Record<string, string>
  }
  const account = { email: 'ana@zorvi.test', password: demoPassword }
  const ana = (await call('/api/auth/token_by_email', '', account)).access_token!
  const question = { source: 2, is_pre_existing_artifact: false, cardinality: 1, group_name: 'Reunion' }
  const group = await call('/api/group_chat/create_group', ana, question)
  const placeOf = async (bearer: string): Promise<VoiceChannelTarget> => {
    const place = await call(`/api/agora/generate_rtc_user_token/${group.third_chat_group_id}`, bearer)
    return { token: place.token!, channelId: place.channel_id!, userId: Number(place.rtc_user_id) }
  }
  const others: VoiceChannelTarget[] = []
  for (let friend = 1; friend <= 7; friend++) {
    const email = `friend${friend}@zorvi.test`
    await call('/api/validation/code/send', '', { email, is_registry: true })
    const verification_code = await standIn.verificationCode(email)
    const { access_token } = await call('/api/auth/register', '', {
      email,
      password: 'secret-1',
      verification_code,
    })
    const user_infos = [
      { registration_credential: email, auth_type: 'email', role_id: '1749889100646-6f01c486' },
    ]
    await call('/api/group_chat/add_members', ana, { group_id: group.cooperation_group_id, user_infos })
    others.push(await placeOf(access_token!))
  }
  const eighth = others.pop()!
  const wire = `${standIn.url.replace('http', 'ws')}/rtc`
  const company = await openPageWithMicrophone(chromium, site.url, 500)
  await company.goto('/')
  await company.evaluate(
    ([wire, others]) => (window as unknown as { page: CallPage }).page.joinAndAnswer(wire, others),
    [wire, others] as const,
  )

  const app = await openPageWithMicrophone(chromium, standIn.url, 800)
  await signIn(app, 'ana@zorvi.test')
  await app.getByText('Reunion').first().click()
  await app.getByText('Join', { exact: true }).click()
  await app.locator('[data-speaking]').first().waitFor()
  const page = await openPageWithMicrophone(chromium, site.url, 800)
  await page.goto('/')
  await page.evaluate(
    ([wire, place]) => (window as unknown as { page: CallPage }).page.joinAndCall(wire, place),
    [wire, eighth] as const,
  )
  // Until the call has settled
  await page.waitForTimeout(5000)
  const ratio = await median(5, async () => {
    // In the same seconds, so that whatever else the machine does slows both.
    const [inApp, bare] = await Promise.all([cpuTimeOfBrowser(app), cpuTimeOfBrowser(page)])
    return inApp / bare
  })
  await close(app, page, company)
  await site.close()
  return ratio
}

/** Of all that the browser does in four seconds. */
async function cpuTimeOfBrowser(page: Page): Promise<number> {
  const browser = await page.context().browser()!.newBrowserCDPSession()
  const used = async () => {
    const { processInfo } = await browser.send('SystemInfo.getProcessInfo')
    return processInfo.reduce((sum, { cpuTime }) => sum + cpuTime, 0)
  }
  const before = await used()
  await page.waitForTimeout(4000)
  return (await used()) - before
}
