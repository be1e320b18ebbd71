/*
 * Runs the deck against a fake back end and a test database. The cases cover which slides win when
 * cache and response differ, how a failed load recovers, which ids are refused, and how an export
 * response becomes a URL.
 */
import { expect, test, vi } from 'vitest'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { PPTDBHelper } from '../../database/PPTDBHelper'
import { openTestDatabase } from '../../database/testing/testDatabase'
import { exportSlides, getSlidePages } from '../../model/product/productEndpoints'
import { SlideDeck } from './SlideDeck'

/**
 * Each argument becomes one slide, so a call without arguments answers with an empty list. Returns
 * the log of requests.
 */
const fakeSlides = (...codes: string[]) =>
  fakeBackend([getSlidePages, () => ({ message: codes.map((code) => ({ code })) })])

async function openDeck(id: string): Promise<SlideDeck> {
  const deck = new SlideDeck(id)
  await deck.load()
  return deck
}

test('shows the cached slides with their measured heights, and caches the latest ones for next time', async () => {
  await openTestDatabase()
  fakeSlides('one `</script>', 'two')
  const first = await openDeck('a')
  expect(first.pages).toEqual(['one `</script>', 'two'])
  // Saving waits for a measured slide or for 2 seconds, which is longer than `vi.waitFor` waits by
  // default.
  first.setSlideHeight(1, 900)
  await vi.waitFor(async () => expect(await PPTDBHelper.getPPTData('a')).toBeDefined())
  await vi.waitFor(async () => expect((await PPTDBHelper.getPageSizeMap('a')).size).toBe(1))

  fakeSlides('new')
  const second = await openDeck('a')
  expect(second.pages).toEqual(first.pages)
  expect([0, 1].map((page) => second.getSlideHeight(page))).toEqual([720, 900])
  // The height is the stored one, so nothing is written for it. The call still marks a slide as
  // measured, which lets the deck save the new slides.
  second.setSlideHeight(1, 900)

  await vi.waitFor(async () => expect(await PPTDBHelper.getPageHtml('a')).toBe('["new"]'))
  fakeBackend([getSlidePages, () => new ErrorResponse()])
  const offline = await openDeck('a')
  // The request failed, but cached slides are enough for the deck not to count as failed.
  expect([offline.pages, offline.hasFailed]).toEqual([['new'], false])
})

test.each([
  ['a 404', () => new ErrorResponse(404)],
  ['not a list', () => ({ message: 'busy' })],
])('fails if the response is %s, and can retry', async (_, respond) => {
  await openTestDatabase()
  fakeBackend([getSlidePages, respond])
  const deck = await openDeck('b')
  expect([deck.pages, deck.hasFailed]).toEqual([undefined, true])
  // An empty list is a valid answer, unlike the two above: `pages` becomes `[]` and the failure is
  // cleared.
  fakeSlides()
  await deck.fetch()
  expect([deck.pages, deck.hasFailed]).toEqual([[], false])
})

test.each(['', '..'])('fails without a request if the id "%s" would change the URL', async (id) => {
  await openTestDatabase()
  const requests = fakeSlides('x')
  expect((await openDeck(id)).hasFailed).toBe(true)
  expect(requests).toEqual([])
})

// The message counts as a URL only if `success` is true, and a missing message gives an empty
// string.
test.each([
  [{ success: true, message: 'https://files/a.pdf' }, 'https://files/a.pdf'],
  [{ success: false, message: 'https://files/a.pdf' }, ''],
  [{ success: true }, ''],
])('the export response %j has the URL "%s"', async (response, url) => {
  fakeBackend([exportSlides, () => response])
  expect(await new SlideDeck('a').getPDFUrl()).toBe(url)
})
