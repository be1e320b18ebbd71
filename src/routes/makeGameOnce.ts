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

/** Whoever leaves meanwhile and comes back waits for the same game: each costs something. */
const beingMade = new Map<string, Promise<Made>>()
/** Where the user was playing already when a game was begun of which no answer has come. */
const beforeLost = new Map<string, readonly ImGroupId[]>()
/** Whatever the user has opened since isn't lost. */
const opened = new Set<ImGroupId>()

export const noteOpenedGame = (imGroupId: ImGroupId): unknown => opened.add(imGroupId)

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
      beforeLost.delete(key)
      return { ...playIn(present), isGoingOn: true }
    }
  }
  const before = beforeLost.get(key) ?? there
  const unopened = there?.filter((id) => !opened.has(id))
  let game = missedIn(unopened, before)
  if (!game) {
    const made = await ask(createGameGroup, wish)
    game = isAnswered(made) ? made : missedIn((await placesOf(wish)).answer, before)
    if (!game && before) beforeLost.set(key, before)
    if (!game) return made
  }
  beforeLost.delete(key)
  return game
}

/** What wasn't there before is the game of which nobody has heard. */
function missedIn(there: readonly ImGroupId[] = [], before = there): Made | undefined {
  const third_chat_group_id = there.find((id) => !before.includes(id))
  return third_chat_group_id ? playIn(third_chat_group_id) : undefined
}

function playIn(third_chat_group_id: ImGroupId): Made {
  const unsaid = { cooperation_game_group_id: '', game_group_share_code: '' }
  return { answer: { ...unsaid, third_chat_group_id, payment_type: 'play_now' } }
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
