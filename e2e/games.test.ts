/*
 * Plays the games of the app through its user interface, alone and with two users at once. Screens
 * are found by their route, because the same button names occur on several of them, and most
 * checks then look at the game room. Each test signs in first and opens a game or the character
 * page. A step that depends on an earlier one first waits for text that the earlier one produces.
 * Some tests also reload the page, to tell stored state from state in memory.
 */
import { join } from 'node:path'
import type { Page } from '@playwright/test'
import { fakeSpeechRecognition } from './fakeSpeechRecognition'
import { signIn } from './signIn'
import { expect, test } from './test'
import { touchGestures } from './touchGestures'

const screenOf = (page: Page, route: string) => page.locator(`[data-route="/${route}"]`)
const room = (page: Page) => screenOf(page, 'GroupChatGamePage')

test('two friends play a story from the catalog to its end', async ({ browser, demoBackend }) => {
  // Each context has its own storage, so two users can be signed in at the same time.
  const [ana, ben] = (await Promise.all(
    [1, 2].map(async () => (await browser.newContext({ baseURL: demoBackend.url })).newPage()),
  )) as [Page, Page]
  await Promise.all([signIn(ana), signIn(ben, 'ben@zorvi.test')])

  for (const page of [ana, ben]) await page.getByText('Lisbon in May').first().click()
  const chat = screenOf(ana, 'GroupChatMessagePage')
  await chat.getByRole('button', { name: 'Add' }).click()
  await chat.getByRole('button', { name: 'Plots' }).click()
  await screenOf(ana, 'GameCenter').getByRole('button', { name: 'The Light at Grey Point' }).click()
  // Takes the last match, in case the story has shown the same text before. The exact match leaves
  // out longer passages that contain the reply.
  const chooseReply = (page: Page, text: string) => room(page).getByText(text, { exact: true }).last().click()
  await expect(room(ana)).toContainText('What do you take, Ana?')

  await ben.getByText('1 Games Live Now').click()
  await screenOf(ben, 'GroupChatGameJoinList')
    .getByRole('button', { name: 'The Light at Grey Point' })
    .click()
  await chooseReply(ben, 'Take the storm lantern')
  // Ben made the choice, so this text in Ana's room shows that his turn reached her.
  await expect(room(ana)).toContainText('The lantern hisses')

  // The players take turns. Each click waits until its reply is on that player's screen, which
  // keeps the choices in order without further checks.
  await chooseReply(ana, 'Trust Edda and stay silent')
  await chooseReply(ben, 'Go down with her')
  await chooseReply(ana, 'Put the burner back together with Aron')
  await chooseReply(ben, 'Carry it up together')
  await chooseReply(ana, 'Let Aron light the lamp')
  for (const page of [ana, ben]) await expect(room(page)).toContainText('Ending: Two keepers.')
  await expect(room(ana).getByText('Begin Again')).toBeVisible()
})

test.describe('with speech recognition', () => {
  test.use({ permissions: ['microphone'] })

  test('holding the talk button transcribes speech, which can be edited before sending', async ({ page }) => {
    const { say } = await fakeSpeechRecognition(page)
    await signIn(page)
    await page.getByText('Lisbon in May').first().tap()
    await screenOf(page, 'GroupChatMessagePage').getByRole('button', { name: 'Add' }).tap()
    await screenOf(page, 'GroupChatMessagePage').getByRole('button', { name: 'Plots' }).tap()
    await screenOf(page, 'GameCenter').getByRole('button', { name: 'The Light at Grey Point' }).tap()
    await expect(room(page)).toContainText('What do you take, Ana?')
    await room(page).getByRole('button', { name: 'Type Freely' }).tap()
    await room(page).getByRole('button', { name: 'Hold to talk' }).tap()
    // Waits for the input to change back before the positions of its buttons are measured below.
    await expect(room(page).getByRole('button', { name: 'Type Freely' })).toBeVisible()

    const { touch } = await touchGestures(page)
    // Raw touches need coordinates instead of locators. A button at x 40 that is 100 wide gives
    // 90.
    const centerOf = async (name: string) => {
      const { x, y, width, height } = (await room(page).getByRole('button', { name }).boundingBox())!
      return [x + width / 2, y + height / 2] as const
    }
    // The finger stays down until `touchEnd`, so everything up to there happens during one press.
    await touch('touchStart', await centerOf('Hold to talk'))
    await expect(room(page).getByText('Release to send')).toBeVisible()
    // Each result repeats the previous words and adds to them. The exact match fails if the app
    // appends results instead of replacing them.
    for (const words of ['Take', 'Take the storm', 'Take the storm lantern']) {
      await say(words)
      await expect(room(page).getByText(words, { exact: true })).toBeVisible()
    }
    await touch('touchMove', await centerOf('Refine Text'))
    // Confirms that the move has changed what a release does, before the finger is lifted.
    await expect(room(page).getByText('Release to edit text')).toBeVisible()
    await touch('touchEnd')
    const field = room(page).getByRole('textbox', { name: 'Refine Text' })
    await expect(field).toBeFocused()
    // Typing without a click goes to the focused field. The value expected below also requires the
    // caret to be behind the transcribed words.
    await page.keyboard.type(', please')
    await expect(field).toHaveValue('Take the storm lantern, please')
    await room(page).getByRole('button', { name: 'Send' }).tap()
    await expect(field).toBeHidden()
    await expect(room(page).getByText('Take the storm lantern, please')).toBeVisible()
  })
})

test('leaving focus mode restores the scroll position in the story', async ({ page }) => {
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
  const focusMode = room(page).getByRole('switch', { name: 'Focus Mode' })
  await focusMode.tap()
  // The title has to be gone first. Otherwise, the position below could match without focus mode
  // having changed anything.
  await expect(title).toHaveCount(0)
  await focusMode.tap()
  // Polls because the position may take a moment to settle. Differences below one pixel are
  // accepted.
  await expect.poll(async () => Math.abs((await title.boundingBox())!.y - y)).toBeLessThan(1)
})

test('opening a game again continues it, or starts a new one if the user has left it', async ({ page }) => {
  // Counts the requests that create a game, from before the sign-in, so that continuing a game can
  // be told from starting one.
  let createdGames = 0
  page.on('request', (request) => {
    if (request.url().endsWith('/create_game_group')) createdGames++
  })
  await signIn(page)
  const home = screenOf(page, 'MainTabPage')
  const card = home.getByRole('button', { name: 'Noor, the Night Baker' }).first()
  const question = room(page).getByText('Taste a slice')
  await card.click()
  await expect(question).toBeVisible()
  // The reload happens inside the room, which has to come back without a click on the card.
  await page.reload()
  await expect(question).toBeVisible()
  await room(page).getByRole('button', { name: 'Back' }).click()
  // Without this wait, the question could still be found in the room that is closing.
  await expect(room(page)).toHaveCount(0)
  await card.click()
  await expect(question).toBeVisible()
  // The first click created the game. The reload and the second click must not add a request.
  expect(createdGames).toBe(1)

  await room(page).getByRole('button', { name: 'Back' }).click()
  await expect(room(page)).toHaveCount(0)
  const row = home.getByRole('button', { name: /My bread is a bit special/ })
  // The long press takes coordinates, so it aims at a point inside the row, 150 pixels right and
  // 20 down from its corner.
  const { x, y } = (await row.boundingBox())!
  await (await touchGestures(page)).longPress([x + 150, y + 20], page.getByRole('menu'))
  await page.getByRole('menu').getByText('Leave Game').click()
  await page.getByRole('dialog').getByRole('button', { name: 'Leave' }).click()
  // The card may only be clicked once leaving has taken effect, which shows by the row
  // disappearing from the list.
  await expect(row).toHaveCount(0)
  await card.click()
  await expect(question).toBeVisible()
  // The same card now had to create a second game.
  expect(createdGames).toBe(2)
})

test('a picture chosen for the game character is still there after a reload', async ({ page }) => {
  await signIn(page)
  const character = screenOf(page, 'CreateGameCharacterPage')
  const open = () =>
    screenOf(page, 'MainTabPage').getByRole('button', { name: 'Create Character', exact: true }).click()
  await open()
  // Starts listening before the click, because the event could otherwise fire before anyone waits
  // for it.
  const fileChooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Album' }).click()
  await (await fileChooser).setFiles(join(import.meta.dirname, 'pictures/wide.png'))
  await screenOf(page, 'ImagePickerPageOnlyFilters').getByRole('button', { name: 'Done' }).click()
  await character.getByRole('button', { name: 'Done' }).click()
  await expect(page.getByText('Saved successfully')).toBeVisible()

  await page.reload()
  await open()
  // The page was loaded anew, so the picture can't come from the memory of the earlier one.
  await expect(character.locator('img[src^="blob:"]')).toBeVisible()
  await expect(character.getByText('Set as my avatar')).toBeHidden()
})
