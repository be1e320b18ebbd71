/*
 * Checks how GameCategoryLogic reads a catalogue page by page, against a fake backend that takes
 * its answers from a script. Each test fills the script first, then drives the logic and compares
 * the games and the requests made.
 */
import { beforeEach, expect, test } from 'vitest'
import { fakeBackend, Refusing } from '../../core/testing/fakeBackend'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { getGameList } from '../../model/game/gameCalls'
import { GameCategoryLogic } from './GameCategoryLogic'

/**
 * Used up in order of the requests, whichever page they ask for.
 */
let pages: (number | 'fails')[]
let asked: unknown[]

/** Each page has so many games. */
beforeEach(() => {
  signInTestUser('ana')
  asked = []
  fakeBackend([
    getGameList,
    ({ page }) => {
      asked.push(page)
      const count = pages.shift()!
      if (count === 'fails') return new Refusing(500)
      // The page is part of the id, because the logic drops games whose id it already has.
      const data = Array.from({ length: count }, (_, index) => ({ game_id: `${page}.${index}` }))
      return { success: true, data, pagination: { total: 41 } }
    },
  ])
})

test('goes on to the end of the catalogue, and asks for a page again that failed', async () => {
  pages = [20, 'fails', 20, 1]
  const logic = new GameCategoryLogic('script')
  const footers = []
  await logic.refresh()
  for (let i = 0; i < 3; i++) {
    footers.push(logic.footer)
    await logic.loadMore()
  }

  expect([...footers, logic.footer]).toEqual(['idle', 'failed', 'idle', 'noMore'])
  // Page 2 is asked for twice, as a failure doesn't advance the page. With 41 games at 20 a page,
  // page 3 is the last.
  expect(asked).toEqual(['1', '2', '2', '3'])
  expect(logic.gameList).toHaveLength(41)
})

test('a refresh begins anew, and what an earlier reading still brings comes too late', async () => {
  pages = [20, 20, 20]
  const logic = new GameCategoryLogic('script')
  await logic.refresh()
  // Not awaited, so that the refresh overtakes it. Were its answer still used, there would be 40
  // games.
  const late = logic.loadMore()
  await Promise.all([logic.refresh(), late])

  expect(logic.gameList).toHaveLength(20)
  expect(logic.footer).toBe('idle')
})
