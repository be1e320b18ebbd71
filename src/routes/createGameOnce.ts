import { ask, type EndpointResponse } from '../core/api/ask'
import type { EndpointRequest } from '../core/api/endpoint'
import { isFinalResponse } from '../core/api/isFinalResponse'
import { currentUserId } from '../core/currentUserId'
import { fetchNewGroup } from '../im/fetchNewGroup'
import { gamesInPlay } from '../im/GamesInPlay'
import { createGameGroup, type GameModel, getGameInfo, getGroupGameInfo } from '../model/game/gameCalls'
import type { ImGroupId } from '../model/group/ids'

type CreateGameRequest = EndpointRequest<typeof createGameGroup.request>
interface CreateGameResult extends Pick<EndpointResponse<GameModel>, 'status' | 'data' | 'body'> {
  /** The user goes on with what they have. */
  isResumed?: boolean
}

/** The user has asked for it, and no answer has come. */
interface UnconfirmedGame {
  /** Where they were playing already. */
  previousGroupIds: readonly ImGroupId[] | undefined
  /** By this name the back end tells it from the next one. */
  idempotencyKey: string
}

/** Whoever leaves meanwhile and comes back waits for the same game: each costs something. */
const pendingCreations = new Map<string, Promise<CreateGameResult>>()
const unconfirmedGames = new Map<string, UnconfirmedGame>()
/** Whatever the user has been led to since isn't lost. */
const openedGameGroups = new Set<ImGroupId>()

export const markGameOpened = (imGroupId: ImGroupId): unknown => openedGameGroups.add(imGroupId)

/**
 * Makes the group of a game. That takes long, and the connection may break meanwhile: the game is there then, and paid,
 * though nobody has said so. It is looked for at once, and again before another one is made. Whoever `mayGoOn` wants a new
 * one only when they have none.
 */
export function createGameOnce(wish: CreateGameRequest, mayGoOn: boolean): Promise<CreateGameResult> {
  const key = JSON.stringify([currentUserId(), wish])
  const making =
    pendingCreations.get(key) ??
    resumeOrCreate(key, wish, mayGoOn).finally(() => pendingCreations.delete(key))
  pendingCreations.set(key, making)
  return making
}

async function resumeOrCreate(
  key: string,
  wish: CreateGameRequest,
  mayGoOn: boolean,
): Promise<CreateGameResult> {
  const places = await fetchGameGroupIds(wish)
  // Nobody could tell later what was there before.
  if (!isFinalResponse(places)) return {}
  const there = places.data
  if (mayGoOn && there) {
    // The app may have been stopped while it was made.
    gamesInPlay().updateFromServer([{ gameId: wish.game_id, gameContinueGroupId: there[0] }])
    const present = gamesInPlay().getGroupId(wish.game_id)
    // The back end may still name one that the user has left.
    if (present && (await fetchNewGroup(present))) {
      unconfirmedGames.delete(key)
      return { ...createResultFor(present), isResumed: true }
    }
  }
  const lost = unconfirmedGames.get(key)
  const since = findNewGroups(there, lost?.previousGroupIds)
  const missed = since.find((id) => !openedGameGroups.has(id))
  // Whoever has found the lost one by themselves wants another.
  const request =
    lost && since.length === 0 ? lost : { previousGroupIds: there, idempotencyKey: crypto.randomUUID() }
  const made = missed ? createResultFor(missed) : await requestNewGame(wish, request)
  if (made.data) openedGameGroups.add(made.data.third_chat_group_id)
  if (isFinalResponse(made)) unconfirmedGames.delete(key)
  else unconfirmedGames.set(key, request)
  return made
}

async function requestNewGame(
  wish: CreateGameRequest,
  { previousGroupIds, idempotencyKey }: UnconfirmedGame,
): Promise<CreateGameResult> {
  const made = await ask({ ...createGameGroup, idempotencyKey }, wish)
  const [missed] = isFinalResponse(made)
    ? []
    : findNewGroups((await fetchGameGroupIds(wish)).data, previousGroupIds)
  return missed ? createResultFor(missed) : made
}

/** What wasn't there before is the game of which nobody has heard. */
const findNewGroups = (there: readonly ImGroupId[] = [], before = there) =>
  there.filter((id) => !before.includes(id))

function createResultFor(third_chat_group_id: ImGroupId): CreateGameResult {
  const unsaid = { cooperation_game_group_id: '', game_group_share_code: '' }
  return { status: 200, data: { ...unsaid, third_chat_group_id, payment_type: 'play_now' } }
}

/** Where the user plays this game: in a group all that run there, otherwise the latest. */
async function fetchGameGroupIds({
  game_id,
  parent_agora_group_id: parent,
}: CreateGameRequest): Promise<EndpointResponse<ImGroupId[]>> {
  if (!parent) {
    const { data, ...reply } = await ask(getGameInfo, { game_id })
    const { game_agora_group_id: latest } = data?.data ?? {}
    return { ...reply, ...(data && { data: latest ? [latest] : [] }) }
  }
  const { data, ...reply } = await ask(getGroupGameInfo, { agora_group_id: parent })
  const own = data?.data.flatMap(({ game_group_info: info }) =>
    info?.is_in_game && info.game_id === game_id ? info.game_agora_group_id : [],
  )
  return { ...reply, ...(own && { data: own }) }
}
