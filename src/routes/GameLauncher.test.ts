// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiProvider } from '../core/ApiProvider'
import { navigator } from '../core/navigator/Navigator'
import { locator } from '../core/ServiceLocator'
import { ErrorResponse, fakeBackend } from '../core/testing/fakeBackend'
import { signInTestUser } from '../core/testing/signInTestUser'
import { AgoraLogic } from '../im/AgoraLogic'
import { SoloGames, soloGames } from '../im/SoloGames'
import { storedChatListState } from '../im/storedChatListState'
import { openTestAgora, testConversation } from '../im/testing/openTestAgora'
import { createGameGroup, getGameInfo, getRunningGames } from '../model/game/gameEndpoints'
import { GroupChat } from '../model/group/GroupChat'
import { joinGameGroup } from '../model/group/memberEndpoints'
import { AnalyticEvent } from '../platform/analytics/AnalyticEvent'
import { TeenModeLogic } from '../user/TeenModeLogic'
import { GameLauncher } from './GameLauncher'
import { JumpUtils } from './JumpUtils'
import { gameRoomPage, teenModeDialog } from './pages'

/**
 * Runs the launcher against a fake back end and checks which room opens, which requests go out and
 * which group id comes back. Spies that resolve at once replace the room page and the teen mode
 * dialog, so their recorded calls stand for what the user would see. The tests share module state:
 * services are dropped from the locator before each one, but the maps and sets in `GameLauncher`
 * and `createGameOnce` outlive a test, so a reused group id can change a later result.
 */
const openRoom = vi.spyOn(gameRoomPage, 'open').mockResolvedValue()
const openTeenModeDialog = vi.spyOn(teenModeDialog, 'open').mockResolvedValue()
const game = { gameId: 'chess' }

beforeEach(() => {
  vi.clearAllMocks()
  locator.delete(TeenModeLogic)
  locator.delete(SoloGames)
  // While no `AgoraLogic` is registered, `findSoloGameGroup` can't check the list of chats and
  // returns the stored id as it is.
  locator.delete(AgoraLogic)
  signInTestUser('ana')
})

/** Returns the id of the group that opens, or an empty string for a new game. */
const openCard = () => {
  GameLauncher.goToGameChat(AnalyticEvent.gameFromTazuri, game)
  // `open` reaches the spy before its first await, so the call is already recorded although
  // `goToGameChat` doesn't return the promise.
  return openRoom.mock.lastCall?.[0].groupId
}

test('teen mode prevents opening, joining and restoring a restricted game', async () => {
  const requests = fakeBackend([joinGameGroup, () => ({})])
  const restrictedGame = { ...game, gameIsTeenMode: true }
  const extension = { group_type: 10, game_info: restrictedGame }
  const attempts = [
    () => GameLauncher.goToGameChat(AnalyticEvent.gameFromTazuri, restrictedGame),
    // Used by the list of chats, links, scanned codes and notifications.
    () => JumpUtils.jumpToGroupChat(Object.assign(new GroupChat('7'), { extension })),
    () =>
      GameLauncher.join({ game: restrictedGame, groupId: '7', status: 1, joinTarget: { group_id: 'g7' } }),
  ]
  const teenMode = locator.put(TeenModeLogic, () => new TeenModeLogic())
  teenMode.setIsOpenTeenMode(true, '1234')
  for (const attempt of attempts) await attempt()
  // The empty request list shows that `join` is stopped before it asks the back end, not just
  // before the room opens.
  expect([openRoom.mock.calls.length, openTeenModeDialog.mock.calls.length, requests]).toEqual([
    0,
    attempts.length,
    [],
  ])
  // This path checks the block without showing the dialog, so the dialog count below stays the
  // same.
  expect(await GameLauncher.loadRoomView({ game: restrictedGame, groupId: '7' })).toBeUndefined()

  teenMode.setIsOpenTeenMode(false, '1234')
  // The blocked `join` returned before it stored its tap time, so the debounce doesn't swallow
  // this second attempt on group 7.
  for (const attempt of attempts) await attempt()
  expect([openRoom.mock.calls.length, openTeenModeDialog.mock.calls.length]).toEqual([
    attempts.length,
    attempts.length,
  ])
})

test('doesn’t open a joined game if the user has gone back meanwhile', async () => {
  const pendingResponses: ((response: object) => void)[] = []
  // Keeps each join waiting until the test answers it, which lets the page change in between.
  fakeBackend([joinGameGroup, () => new Promise<object>((resolve) => pendingResponses.push(resolve))])
  for (const name of ['/Home', '/Games']) void navigator.push({ name, kind: 'page', render: () => null })
  const join = (groupId: string) =>
    GameLauncher.join({ game, groupId, status: 1, joinTarget: { group_id: groupId } })
  // Both joins start on '/Games' and remember it as the top page. Their ids differ because the
  // debounce counts per group.
  const pendingJoins = [join('8'), join('9')]
  // `pop` takes the latest request, so '9' is answered while '/Games' is still on top.
  pendingResponses.pop()!({})
  await pendingJoins.pop()
  expect(openRoom.mock.calls).toEqual([[{ game, groupId: '9' }]])
  // '/Home' is now on top, so the successful response for '8' must not open a room.
  navigator.pop()
  pendingResponses.pop()!({})
  await pendingJoins.pop()
  expect(openRoom).toHaveBeenCalledOnce()
})

test('the catalog overrides what an older card says about teen mode', () => {
  locator.put(TeenModeLogic, () => new TeenModeLogic()).setIsOpenTeenMode(true, '1234')
  for (const gameIsTeenMode of [true, false]) {
    soloGames().updateFromServer([{ gameId: 'chess', gameIsTeenMode }])
    // The card claims the opposite of the catalog each time, so only the catalog's value can give
    // the expected result.
    expect(GameLauncher.isBlockedByTeenMode({ gameId: 'chess', gameIsTeenMode: !gameIsTeenMode })).toBe(
      gameIsTeenMode,
    )
  }
  // For a game that the catalog doesn't list, the card's own flag decides.
  expect(GameLauncher.isBlockedByTeenMode({ gameId: 'unlisted', gameIsTeenMode: true })).toBe(true)
})

test('a game’s card resumes the solo game, also after a restart', async () => {
  let gameCount = 0
  const respond = () => ({ third_chat_group_id: `${++gameCount}`, payment_type: 'play_now' })
  fakeBackend([createGameGroup, respond])
  expect(openCard()).toBe('')
  await GameLauncher.createOrResumeGame({ gameId: 'chess' })
  expect(openCard()).toBe('1')
  // Without a parent group, an invitation game is also stored as the solo game, here '2'. The next
  // call creates '3' in a group, which is not stored, so the card still opens '2'.
  await GameLauncher.createOrResumeGame({ gameId: 'chess', isForInviting: true })
  await GameLauncher.createOrResumeGame({ gameId: 'chess', parentGroupId: 'friends' })
  expect(openCard()).toBe('2')

  // Stands for a restart: a new `SoloGames` has to get the id from what was stored.
  locator.delete(SoloGames)
  expect(openCard()).toBe('2')
  soloGames().forgetGroup('2')
  expect(openCard()).toBe('')
})

test('creates only one game if it is requested again while it is being created', async () => {
  let gameCount = 0
  fakeBackend([createGameGroup, () => ({ third_chat_group_id: `${++gameCount}`, payment_type: 'play_now' })])
  const createGame = () => GameLauncher.createOrResumeGame({ gameId: 'chess' })
  // The first two calls share one pending creation and both get '1'. Its entry is removed before
  // the shared promise resolves, so the third call creates '2'.
  const games = [...(await Promise.all([createGame(), createGame()])), await createGame()]
  expect(games.map((game) => game?.third_chat_group_id)).toEqual(['1', '1', '2'])
})

test.each(['', 'friends'])(
  'finds a game whose response got lost instead of paying for another, in parent group "%s"',
  async (parentGroupId) => {
    // The parent group is part of the id because `openedGameGroups` keeps the ids of the first
    // run, which would otherwise hide lost games in the second.
    const nthGame = (count: number) => `game ${count} ${parentGroupId}`
    const groupIds = ['old']
    // 'breaks once' only loses the response, 'breaks' also makes all later requests fail.
    let connection: 'good' | 'breaks once' | 'breaks' | 'broken' = 'good'
    const ifReachable = (respond: () => object) => () =>
      connection === 'broken' ? new ErrorResponse() : respond()
    const info = (id: string) => ({ game_id: 'chess', is_in_game: true, game_agora_group_id: id })
    fakeBackend(
      [getGameInfo, ifReachable(() => ({ success: true, data: info(groupIds.at(-1)!) }))],
      [getRunningGames, ifReachable(() => ({ data: groupIds.map((id) => ({ game_group_info: info(id) })) }))],
      [
        createGameGroup,
        () => {
          const third_chat_group_id = nthGame(groupIds.length)
          // The group is added before the connection is considered: the game exists even when its
          // response gets lost.
          groupIds.push(third_chat_group_id)
          if (connection === 'good') return { third_chat_group_id, payment_type: 'play_now' }
          if (connection === 'breaks') connection = 'broken'
          return new ErrorResponse()
        },
      ],
    )
    const request = vi.spyOn(locator.find(ApiProvider), 'request')
    const createGame = async (isForInviting = false) =>
      (await GameLauncher.createOrResumeGame({ gameId: 'chess', parentGroupId, isForInviting }))
        ?.third_chat_group_id
    connection = 'breaks once'
    // The lookup right after the failed request finds an id that wasn't there before, so the
    // caller never notices the loss.
    expect(await createGame()).toBe(nthGame(1))
    connection = 'breaks'
    // The first call creates game 2 but can't look it up. The second can't even fetch the existing
    // groups and gives up before requesting a game, so no game 3 exists yet.
    expect([await createGame(), await createGame()]).toEqual([undefined, undefined])
    connection = 'good'
    expect([await createGame(), await createGame()]).toEqual([nthGame(2), nthGame(3)])
    connection = 'breaks'
    expect(await createGame()).toBeUndefined()
    connection = 'good'
    // The user has found the missed game and plays it to the end.
    await GameLauncher.open({ game, groupId: nthGame(4) })
    // Game 4 is new since the lost request, but opening it excluded it from the lost games. A
    // fresh idempotency key is used and game 5 is created.
    expect(await createGame()).toBe(nthGame(5))
    connection = 'breaks'
    // Inviting sends a different request and so has its own entry in `unconfirmedGames`. Game 6
    // stays unconfirmed there while the plain call below creates game 7.
    expect(await createGame(true)).toBeUndefined()
    connection = 'good'
    // The back end only returns the latest solo game, so the missed one can't be found after another was played.
    expect([await createGame(), await createGame(true)]).toEqual([nthGame(7), nthGame(parentGroupId ? 6 : 8)])
    // With a reused idempotency key, the back end would return the previous game.
    const keys = request.mock.calls.flatMap(([, , , options]) => options?.idempotencyKey ?? [])
    // 'old' wasn't created here. The solo run ends with nine ids, so it needs eight different
    // keys.
    expect(new Set(keys).size).toBe(groupIds.length - 1)
  },
)

test('resumes a game that was created while the app was stopped, unless the user deleted or left it', async () => {
  let gameCount = 0
  let latest = 'paid'
  const { agora, client } = await openTestAgora(
    [testConversation('paid')],
    [
      [getGameInfo, () => ({ success: true, data: { game_agora_group_id: latest } })],
      [createGameGroup, () => ({ third_chat_group_id: `new ${++gameCount}`, payment_type: 'play_now' })],
    ],
  )
  client.goOnline()
  const createGame = async (canResume: boolean) => {
    const game = await GameLauncher.createOrResumeGame({ gameId: 'chess', canResume })
    return [game?.third_chat_group_id, game?.isResumed === true]
  }
  // The back end names 'paid' both times, but only the call with `canResume` looks at it.
  expect([await createGame(true), await createGame(false)]).toEqual([
    ['paid', true],
    ['new 1', false],
  ])
  storedChatListState.setDeleteConversation('paid')
  expect(await createGame(true)).toEqual(['new 2', false])
  latest = 'left'
  soloGames().updateFromServer([{ gameId: 'chess', gameContinueGroupId: 'left' }])
  // The loaded list doesn't contain 'left', so the card passes an empty id although `SoloGames`
  // was just given that group.
  expect([agora.listLoaded, openCard()]).toEqual([true, ''])
  // Must precede the call, so that the waits between its retries use the fake clock.
  vi.useFakeTimers()
  const creation = createGame(true)
  // Enough for `fetchJoinedGroup` to retry and give up.
  await vi.advanceTimersByTimeAsync(5000)
  vi.useRealTimers()
  expect(await creation).toEqual(['new 3', false])
})

test('starts a new game if the old one’s conversation was deleted, though the back end still returns it', () => {
  storedChatListState.setDeleteConversation('3')
  soloGames().updateFromServer([{ gameId: 'chess', gameContinueGroupId: '3' }])
  // No list of chats is registered here, so the empty id comes from the deletion mark alone.
  expect(openCard()).toBe('')
  soloGames().updateFromServer([{ gameId: 'chess', gameContinueGroupId: '4' }])
  expect(openCard()).toBe('4')
})
