import type { Page } from '@playwright/test'
import { fingersOn } from '../e2e/fingers'
import { signIn } from '../e2e/signIn'
import type { Benchmark } from './Benchmark'
import { fillGroups } from './fillGroups'
import { least } from './least'
import { longestTaskWhile } from './longestTaskWhile'
import { machine, slowToPhone } from './machine'
import { medians, middle } from './median'

const [settings, members] = ['/GroupSetPage', '/ManageMemberPage'].map(
  (name) => `[data-route="${name}"]`,
) as [string, string]
/** In the page whose name stands before it. */
const fifth = 'li:nth-child(5)'

/** A large group's settings beside a small one's, and handing a message on when there are 500 groups. */
export const benchmark: Benchmark = async ({ newPhone }) => {
  const phones = [await newPhone({ serviceWorkers: 'block' }), await newPhone({ serviceWorkers: 'block' })]
  const [small, large] = await Promise.all(
    phones.map(async (phone, at) => {
      const page = await phone.newPage()
      await withMembers(page, [8, 2000][at]!)
      await signIn(page, at ? 'ben@zorvi.test' : 'ana@zorvi.test')
      await (at ? openConversation(page, 'Movie Night', 'Heist movie. Final offer') : openConversation(page))
      await slowToPhone(page)
      return page
    }),
  )
  // The first time, their code comes.
  for (const page of [small!, large!]) await timesIn(page)
  // They differ by a frame or two, which is half of what they take.
  const [settingsOfSmall, membersOfSmall, settingsOfLarge, membersOfLarge] = await medians(21, async () => [
    ...(await timesIn(small!)),
    ...(await timesIn(large!)),
  ])
  for (const phone of phones) await phone.close()

  const phone = await newPhone()
  const page = await phone.newPage()
  await signIn(page)
  await page.getByRole('listitem').filter({ hasText: 'Lisbon in May' }).waitFor()
  await fillGroups(page, 500, 1)
  await page.reload()
  await openConversation(page)
  await forwardFrom(await holdMessage(page))
  await page.goBack()
  await page.waitForTimeout(1000)
  const opening = await least(3, async () => {
    const forward = await holdMessage(page)
    const task = await longestTaskWhile(page, () => forwardFrom(forward))
    await page.goBack()
    await page.waitForTimeout(1000)
    return task
  })
  await forwardFrom(await holdMessage(page))
  await tapUntil(page, 'Send to TaZuri', '[data-route="/ShareForwardPage"] li')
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
      value: middle(search) * machine.pace,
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
async function holdMessage(page: Page) {
  const message = page.locator('[data-route="/GroupChatMessagePage"]').getByText('Ok maybe four').last()
  const { x, y } = (await message.boundingBox())!
  await (await fingersOn(page)).hold([x + 10, y + 10], 900)
  await page.waitForTimeout(500)
  const place = (await page.getByText('Forward', { exact: true }).boundingBox())!
  return { page, ...place }
}

/** With a finger, which is all that the menu answers. Nobody looks meanwhile: looking is work too. */
async function forwardFrom({ page, x, y }: Awaited<ReturnType<typeof holdMessage>>): Promise<void> {
  await page.touchscreen.tap(x + 5, y + 5)
  await page.waitForTimeout(3000)
}

/** Until the settings show, and from there until the members do. */
async function timesIn(page: Page): Promise<[number, number]> {
  const untilSettings = await tapUntil(page, 'More', `${settings} ${fifth}`)
  await page.waitForTimeout(500)
  const untilMembers = await tapUntil(page, 'Remove', `${members} ${fifth}`)
  for (const route of [members, settings]) {
    await page.waitForTimeout(300)
    await page.goBack()
    await page.locator(route).waitFor({ state: 'detached' })
  }
  return [untilSettings, untilMembers]
}

/** Has the back end tell of so many people in every group. */
async function withMembers(page: Page, count: number): Promise<void> {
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
const tapUntil = (page: Page, button: string, ready: string): Promise<number> =>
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
