import { ask, type EndpointResponse } from '../core/api/ask'
import type { EndpointRequest } from '../core/api/endpoint'
import { isRetryable } from '../core/api/isRetryable'
import { currentUserId } from '../core/currentUserId'
import { fetchJoinedGroup } from '../im/fetchJoinedGroup'
import { soloGames } from '../im/SoloGames'
import { createGameGroup, type GameModel, getGameInfo, getRunningGames } from '../model/game/gameEndpoints'
import type { ImGroupId } from '../model/group/ids'

type CreateGameRequest = EndpointRequest<typeof createGameGroup.request>
interface CreateGameResult extends Pick<EndpointResponse<GameModel>, 'status' | 'data' | 'body'> {
  /** True if the game already existed. */
  isResumed?: boolean
}

/** A request to create a game that got no final response: the game may exist or not. */
interface UnconfirmedGame {
  /** The groups in which the user was playing this game before. */
  previousGroupIds: readonly ImGroupId[] | undefined
  idempotencyKey: string
}

/** A user who leaves and comes back waits for the same game, because each game costs credits. */
const pendingCreations = new Map<string, Promise<CreateGameResult>>()
const unconfirmedGames = new Map<string, UnconfirmedGame>()
/** Groups the user has opened. They don't count as lost games, even if the response to creating them got lost. */
const openedGameGroups = new Set<ImGroupId>()

export const excludeFromLostGames = (imGroupId: ImGroupId): unknown => openedGameGroups.add(imGroupId)

/**
 * Creates the group of a game, and never a second one by accident: creating takes a while, and if the connection breaks
 * meanwhile, the game exists and is paid for, but the response got lost. Looks for such a game right away, and again
 * before creating another one. With `canResumeSoloGame`, resumes the user's solo game if there is one.
 */
export function createGameOnce(
  request: CreateGameRequest,
  canResumeSoloGame: boolean,
): Promise<CreateGameResult> {
  const key = JSON.stringify([currentUserId(), request])
  const creation =
    pendingCreations.get(key) ??
    resumeOrCreate(key, request, canResumeSoloGame).finally(() => pendingCreations.delete(key))
  pendingCreations.set(key, creation)
  return creation
}

async function resumeOrCreate(
  key: string,
  request: CreateGameRequest,
  canResumeSoloGame: boolean,
): Promise<CreateGameResult> {
  const response = await fetchGameGroupIds(request)
  // Without the existing groups, a game whose response got lost couldn't be found later.
  if (isRetryable(response)) return {}
  const existingIds = response.data
  if (canResumeSoloGame && existingIds) {
    // If the app was killed while the game was being created, only the back end knows the group.
    soloGames().updateFromServer([{ gameId: request.game_id, gameContinueGroupId: existingIds[0] }])
    const soloGroupId = soloGames().getGroupId(request.game_id)
    // The back end may still return a group that the user has left.
    if (soloGroupId && (await fetchJoinedGroup(soloGroupId))) {
      unconfirmedGames.delete(key)
      return { ...createResultFor(soloGroupId), isResumed: true }
    }
  }
  // An earlier response may have got lost. If the user hasn't opened that game yet, use it instead of creating another.
  const unconfirmed = unconfirmedGames.get(key)
  const newIds = findNewGroups(existingIds, unconfirmed?.previousGroupIds)
  const lostGameId = newIds.find((id) => !openedGameGroups.has(id))
  // A retry reuses the idempotency key. If the user has opened the lost game meanwhile, they want another one.
  const isRetry = unconfirmed !== undefined && newIds.length === 0
  const attempt = isRetry
    ? unconfirmed
    : { previousGroupIds: existingIds, idempotencyKey: crypto.randomUUID() }
  const result = lostGameId ? createResultFor(lostGameId) : await requestNewGame(request, attempt)
  if (result.data) openedGameGroups.add(result.data.third_chat_group_id)
  if (isRetryable(result)) unconfirmedGames.set(key, attempt)
  else unconfirmedGames.delete(key)
  return result
}

async function requestNewGame(
  request: CreateGameRequest,
  { previousGroupIds, idempotencyKey }: UnconfirmedGame,
): Promise<CreateGameResult> {
  const response = await ask({ ...createGameGroup, idempotencyKey }, request)
  if (!isRetryable(response)) return response
  const { data: currentGroupIds } = await fetchGameGroupIds(request)
  const [lostGameId] = findNewGroups(currentGroupIds, previousGroupIds)
  return lostGameId ? createResultFor(lostGameId) : response
}

/** Groups that were created since `previousIds`: games whose response got lost. None if `previousIds` is undefined. */
const findNewGroups = (ids: readonly ImGroupId[] = [], previousIds = ids) =>
  ids.filter((id) => !previousIds.includes(id))

function createResultFor(third_chat_group_id: ImGroupId): CreateGameResult {
  const unknownFields = { cooperation_game_group_id: '', game_group_share_code: '' }
  return { status: 200, data: { ...unknownFields, third_chat_group_id, payment_type: 'play_now' } }
}

/**
 * With a parent group, returns the user's rooms for this game that were started from there. Without one, returns the
 * latest solo game's room.
 */
async function fetchGameGroupIds({
  game_id,
  parent_agora_group_id: parent,
}: CreateGameRequest): Promise<EndpointResponse<ImGroupId[]>> {
  if (!parent) {
    const { data, ...response } = await ask(getGameInfo, { game_id })
    const { game_agora_group_id: latest } = data?.data ?? {}
    return { ...response, ...(data && { data: latest ? [latest] : [] }) }
  }
  const { data, ...response } = await ask(getRunningGames, { agora_group_id: parent })
  const joinedIds = data?.data.flatMap(({ game_group_info: info }) =>
    info?.is_in_game && info.game_id === game_id ? info.game_agora_group_id : [],
  )
  return { ...response, ...(joinedIds && { data: joinedIds }) }
}
