// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { locator } from '../core/ServiceLocator'
import { ErrorResponse, fakeBackend } from '../core/testing/fakeBackend'
import { signInTestUser } from '../core/testing/signInTestUser'
import { getHomePageGames } from '../model/game/gameEndpoints'
import { TeenModeLogic } from '../user/TeenModeLogic'
import { groupGameLogic } from './GroupGameLogic'

test('shows games hidden by teen mode again when it is turned off, even offline', async () => {
  signInTestUser('ana')
  const games = [{ game_id: 'lighthouse' }, { game_id: 'ghost', game_is_teen_mode: true }]
  let isOffline = false
  // Lists 1 and 2 must both have games, or `getOutsideGameList` gives up before it stores any. The
  // empty list 3 only leaves the second page blank.
  const response = { success: true, data_type_1: games, data_type_2: games, data_type_3: [] }
  fakeBackend([getHomePageGames, () => (isOffline ? new ErrorResponse() : response)])
  const teenMode = locator.put(TeenModeLogic, () => new TeenModeLogic())
  teenMode.setIsOpenTeenMode(true, '1234')
  const logic = groupGameLogic()
  const getShownIds = () => logic.gamePages.flat().map(({ gameId }) => gameId)
  expect(await logic.getOutsideGameList({ isPreload: false })).toBe(true)
  expect(getShownIds()).toEqual(['lighthouse'])

  isOffline = true
  // The failed request returns before `setGameRows`, so the lists loaded earlier stay, with
  // 'ghost' still in them.
  expect(await logic.getOutsideGameList()).toBe(false)
  teenMode.setIsOpenTeenMode(false, '1234')
  // Teen mode filters only `gamePages`. Turning it off makes `handleGameList` build them again
  // from the full lists, without a request.
  await vi.waitFor(() => expect(getShownIds()).toEqual(['lighthouse', 'ghost']))
})
