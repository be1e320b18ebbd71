import { expect, test } from 'vitest'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { fakeBackend } from '../core/testing/fakeBackend'
import { getRunningGames } from '../model/game/gameEndpoints'
import { GroupChat } from '../model/group/GroupChat'
import { KeyValueStore } from '../platform/storage/KeyValueStore'
import { GameJoinLogic } from './GameJoinLogic'

const createCard = (id: string, change: object = {}) => ({
  game: { gameId: 'g', gameName: 'Chess', gameMaxMember: 4 },
  game_parent_group_id: 'parent',
  game_sub_group_id: id,
  game_member_count: 1,
  game_status: 1,
  ...change,
})

test('adds, updates and removes running games as their cards in the group change', async () => {
  locator.put(StorageService, () => new StorageService(new KeyValueStore()))
  const running = { game: {}, game_group_info: { game_group_id: 'old', game_status: 1 }, owner_user: {} }
  fakeBackend([getRunningGames, () => ({ data: [running] })])
  const games = new GameJoinLogic(Object.assign(new GroupChat('100'), { groupId: 'parent' }))
  const getListedGames = () =>
    games.gameList.map(({ game_group_info: info }) => `${info?.game_group_id} ${info?.game_member_count}`)

  await games.loadData()
  const players = {
    owner_user: { user_id: 'ana' },
    game_members_info: [{ user_id: 'ana', avatar_url: 'face' }],
  }
  games.updateGameInfo(createCard('new', players), true)
  games.updateGameInfo(createCard('elsewhere', { game_parent_group_id: 'other' }), true)
  games.updateGameInfo(createCard('over', { game_status: 2 }), true)
  games.updateGameInfo(createCard('old', { game_member_count: 3 }), false)
  expect(getListedGames()).toEqual(['old 3', 'new 1'])
  expect(games.gameList.at(-1)?.owner_user?.avatar_url).toBe('face')

  games.updateGameInfo(createCard('old', { game_status: 2 }), false)
  expect(getListedGames()).toEqual(['new 1'])
})
