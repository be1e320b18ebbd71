import type { Page } from '@playwright/test'
import { signIn } from '../e2e/signIn'
import { touchGestures } from '../e2e/touchGestures'
import { addStoredGroups } from './addStoredGroups'
import type { Benchmark } from './Benchmark'
import { hostCpu, throttleCpuToPhone } from './hostCpu'
import { longestTaskOnPhone } from './longestTaskOnPhone'
import { measureMinimum } from './measureMinimum'
import { measureMedians, medianOf } from './median'

const [settingsPage, membersPage] = ['/GroupSetPage', '/ManageMemberPage'].map(
  (name) => `[data-route="${name}"]`,
) as [string, string]
const fifthRow = 'li:nth-child(5)'

/** The settings of a large group compared to a small one, and forwarding a message with 500 groups. */
export const benchmark: Benchmark = async ({ newContext }) => {
  const phones = [
    await newContext({ serviceWorkers: 'block' }),
    await newContext({ serviceWorkers: 'block' }),
  ]
  const [small, large] = await Promise.all(
    phones.map(async (phone, index) => {
      const isLarge = index === 1
      const page = await phone.newPage()
      await fakeMembers(page, isLarge ? 2000 : 8)
      await signIn(page, isLarge ? 'ben@zorvi.test' : 'ana@zorvi.test')
      await (isLarge
        ? openConversation(page, 'Movie Night', 'Heist movie. Final offer')
        : openConversation(page))
      await throttleCpuToPhone(page)
      return page
    }),
  )
  // Not measured, because the code of both pages has to load the first time.
  for (const page of [small!, large!]) await timeToOpenSettings(page)
  // Many runs, because times vary by a frame or two, which is half of what they measure.
  const [smallSettingsTime, smallMembersTime, largeSettingsTime, largeMembersTime] = await measureMedians(
    21,
    async () => [...(await timeToOpenSettings(small!)), ...(await timeToOpenSettings(large!))],
  )
  for (const phone of phones) await phone.close()

  const phone = await newContext()
  const page = await phone.newPage()
  await signIn(page)
  await page.getByRole('listitem').filter({ hasText: 'Lisbon in May' }).waitFor()
  await addStoredGroups(page, 500, 1)
  await page.reload()
  await openConversation(page)
  await tapForward(await longPressMessage(page))
  await page.goBack()
  await page.waitForTimeout(1000)
  const longestTask = await measureMinimum(3, async () => {
    const forwardItem = await longPressMessage(page)
    const task = await longestTaskOnPhone(page, () => tapForward(forwardItem))
    await page.goBack()
    await page.waitForTimeout(1000)
    return task
  })
  await tapForward(await longPressMessage(page))
  await timeFromTapTo(page, 'Send to TaZuri', '[data-route="/ShareForwardPage"] li')
  await page.waitForTimeout(2000)
  // Not throttled, because throttling pauses a page now and then, and this takes less time than such an interval.
  const queries = ['4', '43', 'Sunday', 'Group 43', '']
  const searchTimes = queries.map(() => Number.POSITIVE_INFINITY)
  for (let round = 0; round < 8; round++) {
    for (const [index, query] of queries.entries())
      searchTimes[index] = Math.min(searchTimes[index]!, await timeToSearch(page, query))
  }
  await phone.close()
  return [
    {
      name: 'Time to open settings, ratio of 2,000 to 8 members',
      value: largeSettingsTime / smallSettingsTime,
      unit: '×',
      limit: 1.2,
    },
    {
      name: 'Time to open the member list, same ratio',
      value: largeMembersTime / smallMembersTime,
      unit: '×',
      limit: 1.2,
    },
    { name: 'Longest task while the share sheet opens', value: longestTask, unit: 'ms', limit: 50 },
    {
      name: 'Searching 500 groups by name',
      value: medianOf(searchTimes) * hostCpu.speedOverPhone,
      unit: 'ms',
      limit: 16,
    },
  ]
}

async function openConversation(page: Page, name = 'Lisbon in May', lastText = 'Ok maybe four') {
  await page.getByRole('listitem').filter({ hasText: name }).first().tap()
  await page.getByText(lastText).last().waitFor()
  await page.waitForTimeout(2000)
}

/** Opens the menu of a message and returns the position of "Forward". */
async function longPressMessage(page: Page) {
  const message = page.locator('[data-route="/GroupChatMessagePage"]').getByText('Ok maybe four').last()
  const { x, y } = (await message.boundingBox())!
  await (await touchGestures(page)).longPress([x + 10, y + 10], 900)
  await page.waitForTimeout(500)
  const position = (await page.getByText('Forward', { exact: true }).boundingBox())!
  return { page, ...position }
}

/** Taps by touch, because the menu ignores clicks. Then only waits, because accessing the page would take CPU time. */
async function tapForward({ page, x, y }: Awaited<ReturnType<typeof longPressMessage>>): Promise<void> {
  await page.touchscreen.tap(x + 5, y + 5)
  await page.waitForTimeout(3000)
}

/** Returns the time until the settings are open, and from there until the member list is open. */
async function timeToOpenSettings(page: Page): Promise<[number, number]> {
  const settingsTime = await timeFromTapTo(page, 'More', `${settingsPage} ${fifthRow}`)
  await page.waitForTimeout(500)
  const membersTime = await timeFromTapTo(page, 'Remove', `${membersPage} ${fifthRow}`)
  for (const route of [membersPage, settingsPage]) {
    await page.waitForTimeout(300)
    await page.goBack()
    await page.locator(route).waitFor({ state: 'detached' })
  }
  return [settingsTime, membersTime]
}

/** Adds members to the back end's responses, so that every group has about `count` members. */
async function fakeMembers(page: Page, count: number): Promise<void> {
  await page.route('**/api/group_chat/group_users*', async (route) => {
    const response = await (await route.fetch()).json()
    const lastUser = response.users.at(-1)
    const others = Array.from({ length: count - 3 }, (_, index) => ({
      ...lastUser,
      id: `2${index}`,
      username: `Di ${index}`,
    }))
    await route.fulfill({ json: { ...response, users: [...response.users, ...others] } })
  })
}

/** Time from a click until an element is there. Measured by the page itself, because Playwright adds delays. */
const timeFromTapTo = (page: Page, buttonName: string, selector: string): Promise<number> =>
  page.evaluate(
    async ([buttonName, selector]) => {
      const buttons = [...document.querySelectorAll<HTMLElement>('button, [role=button], [role=menuitem]')]
      const button = buttons.findLast(({ ariaLabel, textContent }) =>
        [ariaLabel, textContent].includes(buttonName),
      )!
      const start = performance.now()
      button.click()
      while (!document.querySelector(selector)) {
        if (performance.now() > start + 30_000) throw new Error(`${buttonName} didn’t open ${selector}`)
        await new Promise(requestAnimationFrame)
      }
      return performance.now() - start
    },
    [buttonName, selector] as const,
  )

/** Time from entering a search text until the matching groups are laid out. */
const timeToSearch = (page: Page, query: string): Promise<number> =>
  page.evaluate(async (query) => {
    const field = [...document.querySelectorAll<HTMLInputElement>('input[inputmode=search]')].at(-1)!
    const setValue = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!
    const start = performance.now()
    setValue.call(field, query)
    field.dispatchEvent(new InputEvent('input', { bubbles: true }))
    await Promise.resolve()
    document.body.getBoundingClientRect()
    return performance.now() - start
  }, query)
