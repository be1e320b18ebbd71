/*
 * Pages through a game catalog against a fake back end. Each request takes the next entry of
 * `pageSizes`, so a test fills it beforehand with one entry per request.
 */
import { beforeEach, expect, test } from 'vitest'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { getCatalogPage } from '../../model/game/gameEndpoints'
import { GameCategoryLogic } from './GameCategoryLogic'

let pageSizes: (number | 'fails')[]
let requestedPages: unknown[]

/** The fake back end returns pages with as many games as listed in `pageSizes`. */
beforeEach(() => {
  signInTestUser('ana')
  requestedPages = []
  fakeBackend([
    getCatalogPage,
    ({ page }) => {
      requestedPages.push(page)
      const count = pageSizes.shift()!
      if (count === 'fails') return new ErrorResponse(500)
      // The page is part of the id, because `addPage` drops games whose id it already has.
      const data = Array.from({ length: count }, (_, index) => ({ game_id: `${page}.${index}` }))
      // At 20 games per page, 41 make ceil(41 / 20) = 3 pages.
      return { success: true, data, pagination: { total: 41 } }
    },
  ])
})

test('loads all pages, and retries one that failed', async () => {
  pageSizes = [20, 'fails', 20, 1]
  const logic = new GameCategoryLogic('script')
  const footers = []
  await logic.refresh()
  for (let i = 0; i < 3; i++) {
    footers.push(logic.footerState)
    await logic.loadMore()
  }

  expect([...footers, logic.footerState]).toEqual(['idle', 'failed', 'idle', 'noMore'])
  // A failure leaves `page` at 1, so the next `loadMore` asks for page 2 again.
  expect(requestedPages).toEqual(['1', '2', '2', '3'])
  expect(logic.gameList).toHaveLength(41)
})

test('starts over on refresh, and ignores the response to an earlier request', async () => {
  pageSizes = [20, 20, 20]
  const logic = new GameCategoryLogic('script')
  await logic.refresh()
  // Not awaited, so that `refresh` raises `refreshCount` while this request is under way, and its
  // answer is dropped.
  const staleRequest = logic.loadMore()
  await Promise.all([logic.refresh(), staleRequest])

  expect(logic.gameList).toHaveLength(20)
  expect(logic.footerState).toBe('idle')
})
