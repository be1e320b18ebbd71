import type { Page } from '@playwright/test'
import { fakeSpeechRecognition } from './fakeSpeechRecognition'
import { signIn } from './signIn'
import { expect, test } from './test'

test.use({ permissions: ['microphone'] })

/** What the tests do to the phone's accessory. */
interface Headset {
  doubleClick(): void
  sentAcks: number[][]
}

/** A headset that was allowed before and lies beside the phone. */
function fakeHeadset(): void {
  const headset: Headset = { doubleClick: () => {}, sentAcks: [] }
  const accessory = Object.assign(new EventTarget(), {
    name: 'Headset',
    async watchAdvertisements() {
      setTimeout(() => accessory.dispatchEvent(new Event('advertisementreceived')))
    },
    gatt: { connect: async () => ({ getPrimaryService: async () => ({ getCharacteristic }) }) },
  })
  const getCharacteristic = async (id: number) => {
    const characteristic = Object.assign(new EventTarget(), {
      value: new DataView(Uint8Array.of(0xff, 2, 1, 0, 5, 0x5e, 0xc1).buffer),
      writeValueWithResponse: async (bytes: Uint8Array) => void headset.sentAcks.push([...bytes]),
      async startNotifications() {
        headset.doubleClick = () => characteristic.dispatchEvent(new Event('characteristicvaluechanged'))
      },
    })
    return id === 0xff16 || id === 0xff18 ? characteristic : Promise.reject(new Error(`No ${id}`))
  }
  Object.defineProperty(navigator, 'bluetooth', { value: { getDevices: async () => [accessory] } })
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

test('a double click on the headset takes down what is said', async ({ page }) => {
  await page.addInitScript(fakeHeadset)
  const { doubleClick, sentAcks } = headsetOf(page)
  const { say, isListening } = await fakeSpeechRecognition(page)
  await signIn(page)
  const { screen, field, stop } = await openConversation(page)
  await field.fill('Dear all, bye')
  await field.evaluate((field: HTMLTextAreaElement) => field.setSelectionRange(9, 9))

  const tooEarly = page.locator('[data-route="/ServiceStartingDialog"]').getByLabel('Close').last()
  const listen = () =>
    expect(async () => {
      if (await tooEarly.isVisible()) await tooEarly.tap()
      // While it goes, it is neither there to be tapped nor an answer to the next click.
      await expect(tooEarly).toHaveCount(0)
      await doubleClick()
      await expect(stop.or(tooEarly)).toBeVisible({ timeout: 5000 })
      expect(await stop.isVisible()).toBe(true)
    }).toPass()
  await listen()
  await expect(field).toBeHidden()
  expect((await sentAcks())[0]).toEqual([0xff, 1, 0, 1, 1, 7, 0x1e])
  await say('see you at eight')
  await expect(screen.getByText('see you at eight')).toBeVisible()
  await stop.tap()
  await expect(field).toHaveValue('Dear all, see you at eight bye')

  await listen()
  await say('no, at nine')
  await screen.getByLabel('Cancel').tap()
  await expect(field).toHaveValue('Dear all, see you at eight bye')
  expect(await isListening()).toBe(false)

  await listen()
  await say('and more')
  await page.goBack()
  await expect(screen).toHaveCount(0)
  expect(await isListening()).toBe(false)
  await doubleClick()
  expect(await isListening()).toBe(false)
})

test('without a recogniser it says that the service is still starting', async ({ page }) => {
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
