import type { Page } from '@playwright/test'
import { signIn } from '../e2e/signIn'
import { touchGestures } from '../e2e/touchGestures'
import type { Benchmark } from './Benchmark'
import { fillGroups } from './fillGroups'
import { longestTaskWhile } from './longestTaskWhile'
import { machine, throttleToPhone } from './machine'
import { medianOf, medians } from './median'
import { minimum } from './minimum'

const [settings, members] = ['/GroupSetPage', '/ManageMemberPage'].map(
  (name) => `[data-route="${name}"]`,
) as [string, string]
/** In the page whose name stands before it. */
const fifthRow = 'li:nth-child(5)'

/** A large group's settings beside a small one's, and handing a message on when there are 500 groups. */
export const benchmark: Benchmark = async ({ newContext }) => {
  const phones = [
    await newContext({ serviceWorkers: 'block' }),
    await newContext({ serviceWorkers: 'block' }),
  ]
  const [small, large] = await Promise.all(
    phones.map(async (phone, at) => {
      const page = await phone.newPage()
      await fakeMembers(page, [8, 2000][at]!)
      await signIn(page, at ? 'ben@zorvi.test' : 'ana@zorvi.test')
      await (at ? openConversation(page, 'Movie Night', 'Heist movie. Final offer') : openConversation(page))
      await throttleToPhone(page)
      return page
    }),
  )
  // The first time, their code comes.
  for (const page of [small!, large!]) await timeToOpenSettings(page)
  // They differ by a frame or two, which is half of what they take.
  const [settingsOfSmall, membersOfSmall, settingsOfLarge, membersOfLarge] = await medians(21, async () => [
    ...(await timeToOpenSettings(small!)),
    ...(await timeToOpenSettings(large!)),
  ])
  for (const phone of phones) await phone.close()

  const phone = await newContext()
  const page = await phone.newPage()
  await signIn(page)
  await page.getByRole('listitem').filter({ hasText: 'Lisbon in May' }).waitFor()
  await fillGroups(page, 500, 1)
  await page.reload()
  await openConversation(page)
  await tapForward(await longPressMessage(page))
  await page.goBack()
  await page.waitForTimeout(1000)
  const opening = await minimum(3, async () => {
    const forward = await longPressMessage(page)
    const task = await longestTaskWhile(page, () => tapForward(forward))
    await page.goBack()
    await page.waitForTimeout(1000)
    return task
  })
  await tapForward(await longPressMessage(page))
  await timeFromTapTo(page, 'Send to TaZuri', '[data-route="/ShareForwardPage"] li')
  await page.waitForTimeout(2000)
  // So little work that a slowed page would be halted once or not at all while it does it.
  const names = ['4', '43', 'Sunday', 'Group 43', '']
  const search = names.map(() => Number.POSITIVE_INFINITY)
  for (let round = 0; round < 8; round++) {
    for (const [at, name] of names.entries()) search[at] = Math.min(search[at]!, await timeToFind(page, name))
  }
  await phone.close()
  return [
    {
      name: 'Settings of a group of 2,000 against one of 8',
      value: settingsOfLarge / settingsOfSmall,
      unit: '×',
      limit: 1.2,
    },
    { name: 'Their members', value: membersOfLarge / membersOfSmall, unit: '×', limit: 1.2 },
    { name: 'Longest task while the share sheet opens', value: opening, unit: 'ms', limit: 50 },
    {
      name: 'Until one of 500 groups is found by its name',
      value: medianOf(search) * machine.speedOverPhone,
      unit: 'ms',
      limit: 16,
    },
  ]
}

async function openConversation(page: Page, name = 'Lisbon in May', lastWords = 'Ok maybe four') {
  await page.getByRole('listitem').filter({ hasText: name }).first().tap()
  await page.getByText(lastWords).last().waitFor()
  await page.waitForTimeout(2000)
}

/** Where "Forward" is then. */
async function longPressMessage(page: Page) {
  const message = page.locator('[data-route="/GroupChatMessagePage"]').getByText('Ok maybe four').last()
  const { x, y } = (await message.boundingBox())!
  await (await touchGestures(page)).longPress([x + 10, y + 10], 900)
  await page.waitForTimeout(500)
  const place = (await page.getByText('Forward', { exact: true }).boundingBox())!
  return { page, ...place }
}

/** With a finger, which is all that the menu answers. Nobody looks meanwhile: looking is work too. */
async function tapForward({ page, x, y }: Awaited<ReturnType<typeof longPressMessage>>): Promise<void> {
  await page.touchscreen.tap(x + 5, y + 5)
  await page.waitForTimeout(3000)
}

/** Until the settings show, and from there until the members do. */
async function timeToOpenSettings(page: Page): Promise<[number, number]> {
  const untilSettings = await timeFromTapTo(page, 'More', `${settings} ${fifthRow}`)
  await page.waitForTimeout(500)
  const untilMembers = await timeFromTapTo(page, 'Remove', `${members} ${fifthRow}`)
  for (const route of [members, settings]) {
    await page.waitForTimeout(300)
    await page.goBack()
    await page.locator(route).waitFor({ state: 'detached' })
  }
  return [untilSettings, untilMembers]
}

/** Has the back end tell of so many people in every group. */
async function fakeMembers(page: Page, count: number): Promise<void> {
  await page.route('**/api/group_chat/group_users*', async (route) => {
    const reply = await (await route.fetch()).json()
    const last = reply.users.at(-1)
    const others = Array.from({ length: count - 3 }, (_, at) => ({
      ...last,
      id: `2${at}`,
      username: `Di ${at}`,
    }))
    await route.fulfill({ json: { ...reply, users: [...reply.users, ...others] } })
  })
}

/** In milliseconds. It taps and looks from within: a test's own means take their time. */
const timeFromTapTo = (page: Page, button: string, ready: string): Promise<number> =>
  page.evaluate(
    async ([button, ready]) => {
      const buttons = [...document.querySelectorAll<HTMLElement>('button, [role=button], [role=menuitem]')]
      const named = buttons.findLast(({ ariaLabel, textContent }) =>
        [ariaLabel, textContent].includes(button),
      )!
      const start = performance.now()
      named.click()
      while (!document.querySelector(ready)) {
        if (performance.now() > start + 30_000) throw new Error(`${button} leads to no ${ready}`)
        await new Promise(requestAnimationFrame)
      }
      return performance.now() - start
    },
    [button, ready] as const,
  )

/** From the key to the new list, laid out. */
const timeToFind = (page: Page, name: string): Promise<number> =>
  page.evaluate(async (name) => {
    const field = [...document.querySelectorAll<HTMLInputElement>('input[inputmode=search]')].at(-1)!
    const write = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!
    const start = performance.now()
    write.call(field, name)
    field.dispatchEvent(new InputEvent('input', { bubbles: true }))
    await Promise.resolve()
    document.body.getBoundingClientRect()
    return performance.now() - start
  }, name)
