import { type Answered, ask } from '../core/api/ask'
import type { Question } from '../core/api/call'
import { isAnswered } from '../core/api/isAnswered'
import { currentUserId } from '../core/currentUserId'
import { fetchNewGroup } from '../im/fetchNewGroup'
import { gamesInPlay } from '../im/GamesInPlay'
import { createGameGroup, type GameModel, getGameInfo, getGroupGameInfo } from '../model/game/gameCalls'
import type { ImGroupId } from '../model/group/ids'

type Wish = Question<typeof createGameGroup.asked>
interface Made extends Pick<Answered<GameModel>, 'status' | 'answer' | 'body'> {
  /** The user goes on with what they have. */
  isGoingOn?: boolean
}

/** The user has asked for it, and no answer has come. */
interface LostGame {
  /** Where they were playing already. */
  before: readonly ImGroupId[] | undefined
  /** By this name the back end tells it from the next one. */
  requestName: string
}

/** Whoever leaves meanwhile and comes back waits for the same game: each costs something. */
const beingMade = new Map<string, Promise<Made>>()
const lostGames = new Map<string, LostGame>()
/** Whatever the user has been led to since isn't lost. */
const found = new Set<ImGroupId>()

export const noteOpenedGame = (imGroupId: ImGroupId): unknown => found.add(imGroupId)

/**
 * Makes the group of a game. That takes long, and the connection may break meanwhile: the game is there then, and paid,
 * though nobody has said so. It is looked for at once, and again before another one is made. Whoever `mayGoOn` wants a new
 * one only when they have none.
 */
export function makeGameOnce(wish: Wish, mayGoOn: boolean): Promise<Made> {
  const key = JSON.stringify([currentUserId(), wish])
  const making = beingMade.get(key) ?? make(key, wish, mayGoOn).finally(() => beingMade.delete(key))
  beingMade.set(key, making)
  return making
}

async function make(key: string, wish: Wish, mayGoOn: boolean): Promise<Made> {
  const places = await placesOf(wish)
  // Nobody could tell later what was there before.
  if (!isAnswered(places)) return {}
  const there = places.answer
  if (mayGoOn && there) {
    // The app may have been stopped while it was made.
    gamesInPlay().learn([{ gameId: wish.game_id, gameContinueGroupId: there[0] }])
    const present = gamesInPlay().groupOf(wish.game_id)
    // The back end may still name one that the user has left.
    if (present && (await fetchNewGroup(present))) {
      lostGames.delete(key)
      return { ...playIn(present), isGoingOn: true }
    }
  }
  const lost = lostGames.get(key)
  const since = newIn(there, lost?.before)
  const missed = since.find((id) => !found.has(id))
  // Whoever has found the lost one by themselves wants another.
  const request = lost && since.length === 0 ? lost : { before: there, requestName: crypto.randomUUID() }
  const made = missed ? playIn(missed) : await begin(wish, request)
  if (made.answer) found.add(made.answer.third_chat_group_id)
  if (isAnswered(made)) lostGames.delete(key)
  else lostGames.set(key, request)
  return made
}

async function begin(wish: Wish, { before, requestName }: LostGame): Promise<Made> {
  const made = await ask({ ...createGameGroup, requestName }, wish)
  const [missed] = isAnswered(made) ? [] : newIn((await placesOf(wish)).answer, before)
  return missed ? playIn(missed) : made
}

/** What wasn't there before is the game of which nobody has heard. */
const newIn = (there: readonly ImGroupId[] = [], before = there) => there.filter((id) => !before.includes(id))

function playIn(third_chat_group_id: ImGroupId): Made {
  const unsaid = { cooperation_game_group_id: '', game_group_share_code: '' }
  return { status: 200, answer: { ...unsaid, third_chat_group_id, payment_type: 'play_now' } }
}

/** Where the user plays this game: in a group all that run there, otherwise the latest. */
async function placesOf({ game_id, parent_agora_group_id: parent }: Wish): Promise<Answered<ImGroupId[]>> {
  if (!parent) {
    const { answer, ...reply } = await ask(getGameInfo, { game_id })
    const { game_agora_group_id: latest } = answer?.data ?? {}
    return { ...reply, ...(answer && { answer: latest ? [latest] : [] }) }
  }
  const { answer, ...reply } = await ask(getGroupGameInfo, { agora_group_id: parent })
  const own = answer?.data.flatMap(({ game_group_info: info }) =>
    info?.is_in_game && info.game_id === game_id ? info.game_agora_group_id : [],
  )
  return { ...reply, ...(own && { answer: own }) }
}
