import { expect, test, vi } from 'vitest'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { PPTDBHelper } from '../../database/PPTDBHelper'
import { openTestDatabase } from '../../database/testing/testDatabase'
import { exportSlides, getSlidePages } from '../../model/product/productCalls'
import { SlideDeck } from './SlideDeck'

const fakeSlides = (...codes: string[]) =>
  fakeBackend([getSlidePages, () => ({ message: codes.map((code) => ({ code })) })])

async function openDeck(id: string): Promise<SlideDeck> {
  const deck = new SlideDeck(id)
  await deck.open()
  return deck
}

test('a deck shows from the phone at once, in its measured height, and is renewed behind that', async () => {
  await openTestDatabase()
  fakeSlides('one `</script>', 'two')
  const first = await openDeck('a')
  expect(first.pages).toEqual(['one `</script>', 'two'])
  first.setSlideHeight(1, 900)
  await vi.waitFor(async () => expect(await PPTDBHelper.getPPTData('a')).toBeDefined())
  await vi.waitFor(async () => expect((await PPTDBHelper.getPageSizeMap('a')).size).toBe(1))

  fakeSlides('new')
  const second = await openDeck('a')
  expect(second.pages).toEqual(first.pages)
  expect([0, 1].map((page) => second.heightOf(page))).toEqual([720, 900])
  second.setSlideHeight(1, 900)

  await vi.waitFor(async () => expect(await PPTDBHelper.getPageHtml('a')).toBe('["new"]'))
  fakeBackend([getSlidePages, () => new ErrorResponse()])
  const offline = await openDeck('a')
  expect([offline.pages, offline.hasFailed]).toEqual([['new'], false])
})

test.each([
  ['gone', () => new ErrorResponse(404)],
  ['no list', () => ({ message: 'busy' })],
])('a deck that is %s can be tried again', async (_, answer) => {
  await openTestDatabase()
  fakeBackend([getSlidePages, answer])
  const deck = await openDeck('b')
  expect([deck.pages, deck.hasFailed]).toEqual([undefined, true])
  fakeSlides()
  await deck.fetch()
  expect([deck.pages, deck.hasFailed]).toEqual([[], false])
})

test.each(['', '..'])('an id that names another address is never asked for: "%s"', async (id) => {
  await openTestDatabase()
  const asked = fakeSlides('x')
  expect((await openDeck(id)).hasFailed).toBe(true)
  expect(asked).toEqual([])
})

test.each([
  [{ success: true, message: 'https://files/a.pdf' }, 'https://files/a.pdf'],
  [{ success: false, message: 'https://files/a.pdf' }, ''],
  [{ success: true }, ''],
])('the export %j gives the address "%s"', async (reply, address) => {
  fakeBackend([exportSlides, () => reply])
  expect(await new SlideDeck('a').getPDFUrl()).toBe(address)
})
