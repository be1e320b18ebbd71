import type { Page } from '@playwright/test'
import { fingersOn } from '../e2e/fingers'
import { signIn } from '../e2e/signIn'
import { slowProcessor } from '../e2e/slow'
import type { Benchmark } from './Benchmark'
import { fillGroups } from './fillGroups'
import { longestTaskWhile } from './longestTaskWhile'
import { median } from './median'

/** A large group's settings beside a small one's, and handing a message on when there are 500 groups. */
export const benchmark: Benchmark = async ({ newPhone }) => {
  const small = await timesInSettings(5)
  const large = await timesInSettings(2000)

  const phone = await newPhone()
  const page = await phone.newPage()
  await signIn(page)
  await page.getByRole('listitem').filter({ hasText: 'Lisbon in May' }).waitFor()
  await fillGroups(page, 500, 1)
  await page.reload()
  await openConversation(page)
  // Once, so that its code is there.
  await openShareSheet(page)
  await page.goBack()
  await slowProcessor(page, 4)
  const sheet = await longestTaskWhile(page, () => openShareSheet(page))
  await page.getByRole('button', { name: 'Send to TaZuri' }).tap()
  await page.getByPlaceholder('Search Group').last().waitFor()
  await page.waitForTimeout(1000)
  const search = await timeToFind(page, 'Group 43')
  await phone.close()
  return [
    {
      name: 'Settings of a group of 2,000 against one of 5',
      value: large.settings / small.settings,
      unit: '×',
      limit: 1.2,
    },
    { name: 'Their members', value: large.members / small.members, unit: '×', limit: 1.2 },
    { name: 'Longest task while the share sheet opens', value: sheet, unit: 'ms', limit: 50 },
    { name: 'Until one of 500 groups is found by its name', value: search, unit: 'ms', limit: 16 },
  ]

  async function timesInSettings(people: number) {
    const phone = await newPhone({ serviceWorkers: 'block' })
    const page = await phone.newPage()
    await withMembers(page, people)
    await signIn(page)
    await openConversation(page)
    await slowProcessor(page, 4)
    const time = async (button: string, route: string, first: string) => {
      const ready = `[data-route="/${route}"] ${first}`
      const open = () => timeFromTap(page, button, ready)
      const close = async (value: number) => {
        await page.goBack()
        await page.locator(ready).first().waitFor({ state: 'detached' })
        return value
      }
      // The first time its code comes.
      await open().then(close)
      return median(7, () => open().then(close))
    }
    const settings = await time('More', 'GroupSetPage', 'li:nth-child(5)')
    await timeFromTap(page, 'More', '[data-route="/GroupSetPage"] li:nth-child(5)')
    const members = await time('Remove', 'ManageMemberPage', 'li:nth-child(5)')
    await phone.close()
    return { settings, members }
  }
}

async function openConversation(page: Page): Promise<void> {
  await page.getByRole('listitem').filter({ hasText: 'Lisbon in May' }).first().tap()
  await page.getByText('Ok maybe four').last().waitFor()
  await page.waitForTimeout(1000)
}

async function openShareSheet(page: Page): Promise<void> {
  const message = page.locator('[data-route="/GroupChatMessagePage"]').getByText('Ok maybe four').last()
  const { x, y } = (await message.boundingBox())!
  await (await fingersOn(page)).hold([x + 10, y + 10], 900)
  await page.getByText('Forward', { exact: true }).tap()
  await page.getByRole('button', { name: 'Send to TaZuri' }).waitFor()
}

/** Has the back end tell of so many people in every group. */
async function withMembers(page: Page, count: number): Promise<void> {
  await page.route('**/api/group_chat/group_users*', async (route) => {
    const reply = await (await route.fetch()).json()
    const [person] = reply.users
    const others = Array.from({ length: count - 3 }, (_, at) => ({
      ...person,
      id: `2${at}`,
      username: `Person ${at}`,
      role_id: reply.users.at(-1).role_id,
    }))
    await route.fulfill({ json: { ...reply, users: [...reply.users, ...others] } })
  })
}

/** In milliseconds, told from within: a test's own means take their time. */
const timeFromTap = (page: Page, button: string, ready: string): Promise<number> =>
  page.evaluate(
    async ([button, ready]) => {
      const buttons = [...document.querySelectorAll<HTMLElement>('button, [role=button]')].reverse()
      const named = buttons.find(({ ariaLabel, textContent }) => [ariaLabel, textContent].includes(button))!
      const start = performance.now()
      named.click()
      while (!document.querySelector(ready)) await new Promise(requestAnimationFrame)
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
