/*
 * Runs calls between real Chromium browsers to measure the delay until sound and the CPU load. The
 * delay is taken from five separate calls, each with two new browsers. For the load, one group of
 * eight is set up through the back end's HTTP API, and the app and a bare WebRTC page join it side
 * by side. The two measurements run one after the other, so neither adds load to the other.
 */
import { chromium, type Page } from '@playwright/test'
import { demoPassword } from '../backend/accounts/demoAccounts'
import { groupRoles } from '../backend/settings/groupRoles'
import { openCallerPage, openPageWithMicrophoneTone } from '../e2e/callers'
import type { DemoBackend } from '../e2e/DemoBackend'
import { signIn } from '../e2e/signIn'
import type { VoiceChannelTarget } from '../src/platform/rtc/VoiceChannel'
import type { Benchmark } from './Benchmark'
import { measureMedian } from './median'
import type { CallPage } from './pages/call'
import { servePage } from './servePage'

/** How soon members hear each other, and how much CPU time the app needs in a large call. */
export const benchmark: Benchmark = async ({ demoBackend }) => {
  const timeToSound = await measureMedian(5, () => measureTimeToSound(demoBackend))
  const cpuRatio = await measureCpuRatio(demoBackend)
  return [
    { name: 'From answering a call to the first sound', value: timeToSound, unit: 'ms', limit: 1000 },
    { name: 'CPU time in a call of 8, relative to plain WebRTC', value: cpuRatio, unit: '×', limit: 1.3 },
  ]
}

/**
 * Ends the whole browser behind each page, so pages passed here must not share a browser with one
 * that is still needed.
 */
const closeBrowsers = (...pages: Page[]) =>
  Promise.all(pages.map((page) => page.context().browser()!.close()))

async function measureTimeToSound(demoBackend: DemoBackend): Promise<number> {
  const ana = await openCallerPage(chromium, demoBackend.url, 'ana@zorvi.test', 800)
  const ben = await openCallerPage(chromium, demoBackend.url, 'ben@zorvi.test', 0)
  await ana.getByText('Lisbon in May').first().click()
  await ana.getByLabel('Voice', { exact: true }).click()
  await ana.getByRole('checkbox').filter({ hasText: 'Ben' }).click()
  await ana.getByText('Done (1)').click()
  // The call has to be ringing before the clock starts, so that only the time after answering
  // counts.
  await ben.getByLabel('Answer Call').waitFor()
  // Ana's microphone takes a while to open.
  await ana.locator('[data-speaking]').first().waitFor()
  // The clock, the click and the check for sound all run inside Ben's page, which keeps the
  // messages between the test and the browser out of the result.
  const time = await ben.evaluate(async () => {
    const start = performance.now()
    document.querySelector<HTMLElement>('[aria-label="Answer Call"]')!.click()
    const { audioProbe } = window as unknown as { audioProbe: { loudestFrequency(): number } }
    // A frequency of 0 counts as silence. Checking about every 5 ms makes the result late by
    // roughly that much at most, little against the limit of 1000 ms.
    while (!audioProbe.loudestFrequency()) await new Promise((resolve) => setTimeout(resolve, 5))
    return performance.now() - start
  })
  await closeBrowsers(ana, ben)
  return time
}

/**
 * CPU time of the app, divided by that of a page with nothing but the WebRTC connections. Both are in the same call
 * with six other members, who talk.
 */
async function measureCpuRatio(demoBackend: DemoBackend): Promise<number> {
  const site = await servePage('call')
  // Sends a POST if there is a body and a GET otherwise, so fetching a channel needs only a path
  // and a token.
  const request = async (path: string, accessToken: string, body?: object) => {
    const response = await fetch(demoBackend.url + path, {
      method: body ? 'POST' : 'GET',
      headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${accessToken}` },
      ...(body && { body: JSON.stringify(body) }),
    })
    return (await response.json()) as Record<string, string>
  }
  const account = { email: 'ana@zorvi.test', password: demoPassword }
  const anaToken = (await request('/api/auth/token_by_email', '', account)).access_token!
  const newGroup = { source: 2, is_pre_existing_artifact: false, cardinality: 1, group_name: 'Reunion' }
  const group = await request('/api/group_chat/create_group', anaToken, newGroup)
  // Each member must ask with their own access token, because the reply holds the token and user
  // id with which that member joins the channel.
  const fetchChannel = async (accessToken: string): Promise<VoiceChannelTarget> => {
    const channel = await request(
      `/api/agora/generate_rtc_user_token/${group.third_chat_group_id}`,
      accessToken,
    )
    return { token: channel.token!, channelId: channel.channel_id!, userId: Number(channel.rtc_user_id) }
  }
  const channels: VoiceChannelTarget[] = []
  // Seven friends and Ana make the call of 8. Each one requests a code, registers with it, is
  // added to the group by Ana, and only then fetches a channel token for that group.
  for (let friend = 1; friend <= 7; friend++) {
    const email = `friend${friend}@zorvi.test`
    await request('/api/validation/code/send', '', { email, is_registry: true })
    const verification_code = await demoBackend.verificationCode(email)
    const { access_token } = await request('/api/auth/register', '', {
      email,
      password: 'secret-1',
      verification_code,
    })
    const user_infos = [
      { registration_credential: email, auth_type: 'email', role_id: groupRoles.editor.role_id },
    ]
    await request('/api/group_chat/add_members', anaToken, {
      group_id: group.cooperation_group_id,
      user_infos,
    })
    channels.push(await fetchChannel(access_token!))
  }
  // Takes the seventh friend for the plain page and leaves six in `channels`, so both measured
  // pages have the same six talking members.
  const plainPageChannel = channels.pop()!
  // Only the first match is replaced, which turns `http` into `ws` and `https` into `wss`.
  const signalingUrl = `${demoBackend.url.replace('http', 'ws')}/rtc`
  // A single page joins for all six, in a browser that isn't measured, so their load stays out of
  // both CPU times.
  const otherMembers = await openPageWithMicrophoneTone(chromium, site.url, 500)
  await otherMembers.goto('/')
  await otherMembers.evaluate(
    ([url, channels]) => (window as unknown as { page: CallPage }).page.joinAndAnswer(url, channels),
    [signalingUrl, channels] as const,
  )

  const app = await openPageWithMicrophoneTone(chromium, demoBackend.url, 800)
  await signIn(app, 'ana@zorvi.test')
  await app.getByText('Reunion').first().click()
  await app.getByText('Join', { exact: true }).click()
  await app.locator('[data-speaking]').first().waitFor()
  // Needs a browser of its own, because CPU time is summed over all processes of a browser.
  const plainPage = await openPageWithMicrophoneTone(chromium, site.url, 800)
  await plainPage.goto('/')
  await plainPage.evaluate(
    ([url, channel]) => (window as unknown as { page: CallPage }).page.joinAndCall(url, channel),
    [signalingUrl, plainPageChannel] as const,
  )
  // Wait until all connections are set up.
  await plainPage.waitForTimeout(5000)
  // Takes the median of five ratios, not the ratio of two medians, so each app time is compared
  // with the plain time from the same four seconds. With 0.6 s against 0.5 s, a round gives 1.2,
  // within the limit of 1.3.
  const ratio = await measureMedian(5, async () => {
    // At the same time, so that other load on the machine affects both equally.
    const [appTime, plainTime] = await Promise.all([cpuTimeOfBrowser(app), cpuTimeOfBrowser(plainPage)])
    return appTime / plainTime
  })
  await closeBrowsers(app, plainPage, otherMembers)
  await site.close()
  return ratio
}

/** CPU time of all the browser's processes within four seconds. */
async function cpuTimeOfBrowser(page: Page): Promise<number> {
  // Process information belongs to the browser as a whole, so this needs a session with the
  // browser instead of the page.
  const browser = await page.context().browser()!.newBrowserCDPSession()
  const totalCpuTime = async () => {
    const { processInfo } = await browser.send('SystemInfo.getProcessInfo')
    return processInfo.reduce((sum, { cpuTime }) => sum + cpuTime, 0)
  }
  // The browser reports CPU time since each process started, so the total before is subtracted:
  // 12.0 s and then 12.6 s give 0.6 s.
  const before = await totalCpuTime()
  await page.waitForTimeout(4000)
  return (await totalCpuTime()) - before
}
