// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiProvider } from '../core/ApiProvider'
import { navigator } from '../core/navigator/Navigator'
import { locator } from '../core/ServiceLocator'
import { ErrorResponse, fakeBackend } from '../core/testing/fakeBackend'
import { signInTestUser } from '../core/testing/signInTestUser'
import { AgoraLogic } from '../im/AgoraLogic'
import { GamesInPlay, gamesInPlay } from '../im/GamesInPlay'
import { storedGroups } from '../im/storedGroups'
import { openTestAgora, testConversation } from '../im/testing/openTestAgora'
import { createGameGroup, getGameInfo, getGroupGameInfo } from '../model/game/gameCalls'
import { GroupChat } from '../model/group/GroupChat'
import { joinGameGroup } from '../model/group/memberCalls'
import { AnalyticEvent } from '../platform/analytics/AnalyticEvent'
import { TeenModeLogic } from '../user/TeenModeLogic'
import { GameLauncher } from './GameLauncher'
import { JumpUtils } from './JumpUtils'
import { groupChatGamePage, teenModeDialog } from './pages'

const openRoom = vi.spyOn(groupChatGamePage, 'open').mockResolvedValue()
const refuse = vi.spyOn(teenModeDialog, 'open').mockResolvedValue()
const game = { gameId: 'chess' }

beforeEach(() => {
  vi.clearAllMocks()
  locator.delete(TeenModeLogic)
  locator.delete(GamesInPlay)
  locator.delete(AgoraLogic)
  signInTestUser('ana')
})

const openCard = () => {
  GameLauncher.goToGameChat(AnalyticEvent.gameFromTazuri, game)
  return openRoom.mock.lastCall?.[0].groupId
}

test('in teen mode no way leads into a game that is withheld', async () => {
  const asked = fakeBackend([joinGameGroup, () => ({})])
  const withheld = { ...game, gameIsTeenMode: true }
  const extension = { group_type: 10, game_info: withheld }
  const ways = [
    () => GameLauncher.goToGameChat(AnalyticEvent.gameFromTazuri, withheld),
    // The list of chats, links, scanned codes and notifications.
    () => JumpUtils.jumpToGroupChat(Object.assign(new GroupChat('7'), { extension })),
    () => GameLauncher.join({ game: withheld, groupId: '7', status: 1, joinTarget: { group_id: 'g7' } }),
  ]
  const teenMode = locator.put(TeenModeLogic, () => new TeenModeLogic())
  teenMode.setIsOpenTeenMode(true, '1234')
  for (const way of ways) await way()
  expect([openRoom.mock.calls.length, refuse.mock.calls.length, asked]).toEqual([0, ways.length, []])
  expect(await GameLauncher.loadRoomView({ game: withheld, groupId: '7' })).toBeUndefined()

  teenMode.setIsOpenTeenMode(false, '1234')
  for (const way of ways) await way()
  expect([openRoom.mock.calls.length, refuse.mock.calls.length]).toEqual([ways.length, ways.length])
})

test('whoever goes back while joining a game stays where they are', async () => {
  const places: ((answer: object) => void)[] = []
  fakeBackend([joinGameGroup, () => new Promise<object>((resolve) => places.push(resolve))])
  for (const name of ['/Home', '/Games']) void navigator.push({ name, kind: 'page', render: () => null })
  const join = (groupId: string) =>
    GameLauncher.join({ game, groupId, status: 1, joinTarget: { group_id: groupId } })
  const joining = [join('8'), join('9')]
  places.pop()!({})
  await joining.pop()
  expect(openRoom.mock.calls).toEqual([[{ game, groupId: '9' }]])
  navigator.pop()
  places.pop()!({})
  await joining.pop()
  expect(openRoom).toHaveBeenCalledOnce()
})

test('what the catalogue says of teen mode now counts more than an old card', () => {
  locator.put(TeenModeLogic, () => new TeenModeLogic()).setIsOpenTeenMode(true, '1234')
  for (const gameIsTeenMode of [true, false]) {
    gamesInPlay().updateFromServer([{ gameId: 'chess', gameIsTeenMode }])
    expect(GameLauncher.isBlockedByTeenMode({ gameId: 'chess', gameIsTeenMode: !gameIsTeenMode })).toBe(
      gameIsTeenMode,
    )
  }
  expect(GameLauncher.isBlockedByTeenMode({ gameId: 'unlisted', gameIsTeenMode: true })).toBe(true)
})

test('the card of a game leads to where it goes on, also after a restart', async () => {
  let made = 0
  const answer = () => ({ third_chat_group_id: `${++made}`, payment_type: 'play_now' })
  fakeBackend([createGameGroup, answer])
  expect(openCard()).toBe('')
  await GameLauncher.createOrResumeGame({ gameId: 'chess' })
  expect(openCard()).toBe('1')
  await GameLauncher.createOrResumeGame({ gameId: 'chess', isForInviting: true })
  await GameLauncher.createOrResumeGame({ gameId: 'chess', parentGroupId: 'friends' })
  expect(openCard()).toBe('2')

  locator.delete(GamesInPlay)
  expect(openCard()).toBe('2')
  gamesInPlay().removeGroup('2')
  expect(openCard()).toBe('')
})

test('whoever leaves while their game is made, and comes back, pays for one', async () => {
  let made = 0
  fakeBackend([createGameGroup, () => ({ third_chat_group_id: `${++made}`, payment_type: 'play_now' })])
  const make = () => GameLauncher.createOrResumeGame({ gameId: 'chess' })
  const games = [...(await Promise.all([make(), make()])), await make()]
  expect(games.map((game) => game?.third_chat_group_id)).toEqual(['1', '1', '2'])
})

test.each(['', 'friends'])(
  'a game of which no answer came is found, and not paid again, in "%s"',
  async (parentGroupId) => {
    const nth = (count: number) => `game ${count} ${parentGroupId}`
    const there = ['old']
    let line: 'good' | 'breaks once' | 'breaks' | 'broken' = 'good'
    const whenReached = (answer: () => object) => () => (line === 'broken' ? new ErrorResponse() : answer())
    const info = (id: string) => ({ game_id: 'chess', is_in_game: true, game_agora_group_id: id })
    fakeBackend(
      [getGameInfo, whenReached(() => ({ success: true, data: info(there.at(-1)!) }))],
      [getGroupGameInfo, whenReached(() => ({ data: there.map((id) => ({ game_group_info: info(id) })) }))],
      [
        createGameGroup,
        () => {
          const third_chat_group_id = nth(there.length)
          there.push(third_chat_group_id)
          if (line === 'good') return { third_chat_group_id, payment_type: 'play_now' }
          if (line === 'breaks') line = 'broken'
          return new ErrorResponse()
        },
      ],
    )
    const request = vi.spyOn(locator.find(ApiProvider), 'request')
    const make = async (isForInviting = false) =>
      (await GameLauncher.createOrResumeGame({ gameId: 'chess', parentGroupId, isForInviting }))
        ?.third_chat_group_id
    line = 'breaks once'
    expect(await make()).toBe(nth(1))
    line = 'breaks'
    expect([await make(), await make()]).toEqual([undefined, undefined])
    line = 'good'
    expect([await make(), await make()]).toEqual([nth(2), nth(3)])
    line = 'breaks'
    expect(await make()).toBeUndefined()
    line = 'good'
    // The user has found it, and plays it to its end.
    await GameLauncher.open({ game, groupId: nth(4) })
    expect(await make()).toBe(nth(5))
    line = 'breaks'
    expect(await make(true)).toBeUndefined()
    line = 'good'
    // Alone, the user has played another one since, and wants friends for the next.
    expect([await make(), await make(true)]).toEqual([nth(7), nth(parentGroupId ? 6 : 8)])
    // By its name the back end would tell of the one before.
    const names = request.mock.calls.flatMap(([, , , options]) => options?.idempotencyKey ?? [])
    expect(new Set(names).size).toBe(there.length - 1)
  },
)

test('a game that was made while the app was stopped goes on, and is not paid again, unless it was left', async () => {
  let made = 0
  let latest = 'paid'
  const { agora, client } = await openTestAgora(
    [testConversation('paid')],
    [
      [getGameInfo, () => ({ success: true, data: { game_agora_group_id: latest } })],
      [createGameGroup, () => ({ third_chat_group_id: `new ${++made}`, payment_type: 'play_now' })],
    ],
  )
  client.goOnline()
  const make = async (canResume: boolean) => {
    const game = await GameLauncher.createOrResumeGame({ gameId: 'chess', canResume })
    return [game?.third_chat_group_id, game?.isResumed === true]
  }
  expect([await make(true), await make(false)]).toEqual([
    ['paid', true],
    ['new 1', false],
  ])
  storedGroups.setDeleteConversation('paid')
  expect(await make(true)).toEqual(['new 2', false])
  latest = 'left'
  gamesInPlay().updateFromServer([{ gameId: 'chess', gameContinueGroupId: 'left' }])
  expect([agora.listLoaded, openCard()]).toEqual([true, ''])
  vi.useFakeTimers()
  const making = make(true)
  await vi.advanceTimersByTimeAsync(5000)
  vi.useRealTimers()
  expect(await making).toEqual(['new 3', false])
})

test('a game whose conversation was deleted begins anew, though the back end still has its group', () => {
  storedGroups.setDeleteConversation('3')
  gamesInPlay().updateFromServer([{ gameId: 'chess', gameContinueGroupId: '3' }])
  expect(openCard()).toBe('')
  gamesInPlay().updateFromServer([{ gameId: 'chess', gameContinueGroupId: '4' }])
  expect(openCard()).toBe('4')
})
