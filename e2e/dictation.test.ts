import type { Page } from '@playwright/test'
import { fakeSpeechRecognition } from './fakeSpeechRecognition'
import { signIn } from './signIn'
import { expect, test } from './test'

test.use({ permissions: ['microphone'] })

/** Controls the fake headset. */
interface Headset {
  doubleClick(): void
  sentAcks: number[][]
}

/** Runs in the page. Simulates a Bluetooth headset that is in range, and that the user has allowed before. */
function fakeHeadset(): void {
  const headset: Headset = { doubleClick: () => {}, sentAcks: [] }
  const device = Object.assign(new EventTarget(), {
    name: 'Headset',
    async watchAdvertisements() {
      setTimeout(() => device.dispatchEvent(new Event('advertisementreceived')))
    },
    gatt: { connect: async () => ({ getPrimaryService: async () => ({ getCharacteristic }) }) },
  })
  const getCharacteristic = async (id: number) => {
    const characteristic = Object.assign(new EventTarget(), {
      // The headset's message for a double click.
      value: new DataView(Uint8Array.of(0xff, 2, 1, 0, 5, 0x5e, 0xc1).buffer),
      writeValueWithResponse: async (bytes: Uint8Array) => void headset.sentAcks.push([...bytes]),
      async startNotifications() {
        headset.doubleClick = () => characteristic.dispatchEvent(new Event('characteristicvaluechanged'))
      },
    })
    return id === 0xff16 || id === 0xff18 ? characteristic : Promise.reject(new Error(`No ${id}`))
  }
  Object.defineProperty(navigator, 'bluetooth', { value: { getDevices: async () => [device] } })
  Object.assign(window, { headset })
}

const headsetOf = (page: Page) => ({
  doubleClick: () => page.evaluate(() => (window as unknown as { headset: Headset }).headset.doubleClick()),
  sentAcks: () => page.evaluate(() => (window as unknown as { headset: Headset }).headset.sentAcks),
})

async function openConversation(page: Page) {
  const screen = page.locator('[data-route="/GroupChatMessagePage"]')
  await page.getByText('Lisbon in May').first().tap()
  await screen.getByRole('textbox').waitFor()
  return { screen, field: screen.getByRole('textbox'), stop: screen.getByLabel('Stop recording') }
}

test('a double click on the headset starts dictation into the composer', async ({ page }) => {
  await page.addInitScript(fakeHeadset)
  const { doubleClick, sentAcks } = headsetOf(page)
  const { say, isListening } = await fakeSpeechRecognition(page)
  await signIn(page)
  const { screen, field, stop } = await openConversation(page)
  await field.fill('Dear all, bye')
  await field.evaluate((field: HTMLTextAreaElement) => field.setSelectionRange(9, 9))

  const closeStartingDialog = page.locator('[data-route="/ServiceStartingDialog"]').getByLabel('Close').last()
  const startDictation = () =>
    expect(async () => {
      if (await closeStartingDialog.isVisible()) await closeStartingDialog.tap()
      // While the dialog is closing, it can't be tapped, and would look like the response to the next click.
      await expect(closeStartingDialog).toHaveCount(0)
      await doubleClick()
      await expect(stop.or(closeStartingDialog)).toBeVisible({ timeout: 5000 })
      expect(await stop.isVisible()).toBe(true)
    }).toPass()
  await startDictation()
  await expect(field).toBeHidden()
  expect((await sentAcks())[0]).toEqual([0xff, 1, 0, 1, 1, 7, 0x1e])
  await say('see you at eight')
  await expect(screen.getByText('see you at eight')).toBeVisible()
  await stop.tap()
  await expect(field).toHaveValue('Dear all, see you at eight bye')

  await startDictation()
  await say('no, at nine')
  await screen.getByLabel('Cancel').tap()
  await expect(field).toHaveValue('Dear all, see you at eight bye')
  expect(await isListening()).toBe(false)

  await startDictation()
  await say('and more')
  await page.goBack()
  await expect(screen).toHaveCount(0)
  expect(await isListening()).toBe(false)
  await doubleClick()
  expect(await isListening()).toBe(false)
})

test('without speech recognition, says that the service is still starting', async ({ page }) => {
  await page.addInitScript(fakeHeadset)
  await page.addInitScript(() => Reflect.deleteProperty(window, 'webkitSpeechRecognition'))
  await signIn(page)
  await openConversation(page)
  const notice = page.getByText('Service is still starting.')
  await expect(async () => {
    await headsetOf(page).doubleClick()
    await expect(notice).toBeVisible({ timeout: 5000 })
  }).toPass()
  await page.getByLabel('Close').tap()
  await expect(notice).toHaveCount(0)
})
