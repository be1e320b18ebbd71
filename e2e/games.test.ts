import { join } from 'node:path'
import type { Page } from '@playwright/test'
import { fakeSpeechRecognition } from './fakeSpeechRecognition'
import { signIn } from './signIn'
import { expect, test } from './test'
import { touchGestures } from './touchGestures'

const screenOf = (page: Page, route: string) => page.locator(`[data-route="/${route}"]`)
const room = (page: Page) => screenOf(page, 'GroupChatGamePage')

test('two friends play a story from the catalogue to its end', async ({ browser, demoBackend }) => {
  const [ana, ben] = (await Promise.all(
    [1, 2].map(async () => (await browser.newContext({ baseURL: demoBackend.url })).newPage()),
  )) as [Page, Page]
  await Promise.all([signIn(ana), signIn(ben, 'ben@zorvi.test')])

  for (const page of [ana, ben]) await page.getByText('Lisbon in May').first().click()
  const chat = screenOf(ana, 'GroupChatMessagePage')
  await chat.getByRole('button', { name: 'Add' }).click()
  await chat.getByRole('button', { name: 'Plots' }).click()
  await screenOf(ana, 'GameCenter').getByRole('button', { name: 'The Light at Grey Point' }).click()
  const answer = (page: Page, text: string) => room(page).getByText(text, { exact: true }).last().click()
  await expect(room(ana)).toContainText('What do you take, Ana?')

  await ben.getByText('1 Games Live Now').click()
  await screenOf(ben, 'GroupChatGameJoinList')
    .getByRole('button', { name: 'The Light at Grey Point' })
    .click()
  await answer(ben, 'Take the storm lantern')
  await expect(room(ana)).toContainText('The lantern hisses')

  await answer(ana, 'Trust Edda and stay silent')
  await answer(ben, 'Go down with her')
  await answer(ana, 'Put the burner back together with Aron')
  await answer(ben, 'Carry it up together')
  await answer(ana, 'Let Aron light the lamp')
  for (const page of [ana, ben]) await expect(room(page)).toContainText('Ending: Two keepers.')
  await expect(room(ana).getByText('Begin Again')).toBeVisible()
})

test.describe('with a recogniser of speech', () => {
  test.use({ permissions: ['microphone'] })

  test('a player holds the strip to talk, and may change what was understood', async ({ page }) => {
    const { say } = await fakeSpeechRecognition(page)
    await signIn(page)
    await page.getByText('Lisbon in May').first().tap()
    await screenOf(page, 'GroupChatMessagePage').getByRole('button', { name: 'Add' }).tap()
    await screenOf(page, 'GroupChatMessagePage').getByRole('button', { name: 'Plots' }).tap()
    await screenOf(page, 'GameCenter').getByRole('button', { name: 'The Light at Grey Point' }).tap()
    await expect(room(page)).toContainText('What do you take, Ana?')
    await room(page).getByRole('button', { name: 'Type Freely' }).tap()
    await room(page).getByRole('button', { name: 'Hold to talk' }).tap()
    await expect(room(page).getByRole('button', { name: 'Type Freely' })).toBeVisible()

    const { touch } = await touchGestures(page)
    const middleOf = async (name: string) => {
      const { x, y, width, height } = (await room(page).getByRole('button', { name }).boundingBox())!
      return [x + width / 2, y + height / 2] as const
    }
    await touch('touchStart', await middleOf('Hold to talk'))
    await expect(room(page).getByText('Release to send')).toBeVisible()
    for (const words of ['Take', 'Take the storm', 'Take the storm lantern']) {
      await say(words)
      await expect(room(page).getByText(words, { exact: true })).toBeVisible()
    }
    await touch('touchMove', await middleOf('Refine Text'))
    await expect(room(page).getByText('Release to edit text')).toBeVisible()
    await touch('touchEnd')
    const field = room(page).getByRole('textbox', { name: 'Refine Text' })
    await expect(field).toBeFocused()
    await page.keyboard.type(', please')
    await expect(field).toHaveValue('Take the storm lantern, please')
    await room(page).getByRole('button', { name: 'Send' }).tap()
    await expect(field).toBeHidden()
    await expect(room(page).getByText('Take the storm lantern, please')).toBeVisible()
  })
})

test('whoever reads a story back finds the place again after the focus mode', async ({ page }) => {
  await signIn(page)
  await screenOf(page, 'MainTabPage')
    .getByRole('button', { name: 'The Light at Grey Point Play now' })
    .first()
    .tap()
  await expect(room(page)).toContainText('What do you take, Ana?')
  await room(page).getByRole('button', { name: 'Type Freely' }).tap()
  const title = room(page).getByText('The Dark Lamp')
  await title.scrollIntoViewIfNeeded()
  const { y } = (await title.boundingBox())!
  const focus = room(page).getByRole('switch', { name: 'Focus Mode' })
  await focus.tap()
  await expect(title).toHaveCount(0)
  await focus.tap()
  await expect.poll(async () => Math.abs((await title.boundingBox())!.y - y)).toBeLessThan(1)
})

test('a game goes on where it was left, and anew once it was given up', async ({ page }) => {
  let made = 0
  page.on('request', (request) => {
    if (request.url().endsWith('/create_game_group')) made++
  })
  await signIn(page)
  const home = screenOf(page, 'MainTabPage')
  const card = home.getByRole('button', { name: 'Noor, the Night Baker' }).first()
  const question = room(page).getByText('Taste a slice')
  await card.click()
  await expect(question).toBeVisible()
  await page.reload()
  await expect(question).toBeVisible()
  await room(page).getByRole('button', { name: 'Back' }).click()
  await expect(room(page)).toHaveCount(0)
  await card.click()
  await expect(question).toBeVisible()
  expect(made).toBe(1)

  await room(page).getByRole('button', { name: 'Back' }).click()
  await expect(room(page)).toHaveCount(0)
  const row = home.getByRole('button', { name: /My bread is a bit special/ })
  const { x, y } = (await row.boundingBox())!
  await (await touchGestures(page)).longPress([x + 150, y + 20], page.getByRole('menu'))
  await page.getByRole('menu').getByText('Leave Game').click()
  await page.getByRole('dialog').getByRole('button', { name: 'Leave' }).click()
  await expect(row).toHaveCount(0)
  await card.click()
  await expect(question).toBeVisible()
  expect(made).toBe(2)
})

test('whoever gives the games a picture keeps it', async ({ page }) => {
  await signIn(page)
  const character = screenOf(page, 'CreateGameCharacterPage')
  const open = () =>
    screenOf(page, 'MainTabPage').getByRole('button', { name: 'Create Character', exact: true }).click()
  await open()
  const album = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Album' }).click()
  await (await album).setFiles(join(import.meta.dirname, 'pictures/wide.png'))
  await screenOf(page, 'ImagePickerPageOnlyFilters').getByRole('button', { name: 'Done' }).click()
  await character.getByRole('button', { name: 'Done' }).click()
  await expect(page.getByText('Saved successfully')).toBeVisible()

  await page.reload()
  await open()
  await expect(character.locator('img[src^="blob:"]')).toBeVisible()
  await expect(character.getByText('Set as my avatar')).toBeHidden()
})
