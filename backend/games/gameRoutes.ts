import { readdirSync, readFileSync } from 'node:fs'
import { extname } from 'node:path'
import {
  checkUserGameGroup,
  createDefaultGame,
  createGameGroup,
  getGameInfo,
  getGameList,
  getGameListByShowType,
  getGameTopicConfig,
  getGroupGameInfo,
  helpMeToAnswer,
  quitSingleGameGroup,
} from '../../src/model/game/gameCalls'
import { GroupType } from '../../src/model/group/GroupExtension'
import { joinGameGroup } from '../../src/model/group/memberCalls'
import type { Account } from '../accounts/Accounts'
import type { Backend } from '../Backend'
import type { Shortage } from '../credits/Credits'
import { sendMedia } from '../files/sendMedia'
import { assistantId, type Group, isMember } from '../groups/Groups'
import { Membership } from '../groups/Membership'
import { MessageType } from '../groups/MessagePayload'
import { languageOf, textIn } from '../inLanguage'
import { accountId } from '../messaging/credentials'
import { Refusal } from '../Refusal'
import { serve } from '../serve'
import { type Game, games } from './catalogue'
import { type Beginning, GameGroups, type Host } from './GameGroups'
import { catalogueRecord } from './gameRecords'
import { introductionOf, Narrator, type Stage, voiceFile } from './Narrator'
import { Posters } from './Posters'
import { Speaker } from './voices/Speaker'

/** How long a new game may take to show on the phones of friends, in milliseconds. */
const timeToShow = 10_000
const folder = new URL('./media/', import.meta.url)
const types: Record<string, string> = {
  '.webp': 'image/webp',
  '.mp4': 'video/mp4',
  '.mp3': 'audio/mpeg',
}

/** The catalogue of story games, the groups in which they are played, and their narrator. */
export function gameRoutes(backend: Backend): void {
  const { accounts, app, groups, groupMessages, messaging, settings } = backend
  const membership = new Membership(backend)
  const closing = new AbortController()
  const gameGroups = new GameGroups(backend)
  const speaker = new Speaker(backend.store)
  const media = new Map(readdirSync(folder).map((name) => [name, readFileSync(new URL(name, folder))]))
  const posters = new Posters(backend, (game) => media.get(`${game.id}.webp`)!)
  const stage: Stage = {
    gameById,
    dress: (group, change) => gameGroups.dress(group.id, change),
    addressOf: (group, file) => gameGroups.addressOf(group, file),
    payFilm: (group, game) => gameGroups.payFilm(group, game),
    makePoster: (group, game, ending) => gameGroups.addressOf(group, posters.make(group, game, ending)),
    asksForPortrait: (group) => posters.asksForPortrait(group),
  }
  const narrator = new Narrator(backend, stage, speaker, closing.signal)
  app.addHook('preClose', async () => closing.abort())
  app.addHook('onClose', async () => {
    speaker.close()
    posters.close()
  })
  app.addHook('onReady', async () => narrator.resume())

  messaging.onMessage((message) => {
    const group = groups.byIm(message.groupId)
    if (group?.type !== GroupType.game || accountId(message.from) === assistantId) return
    const payload = groupMessages.read(message)
    if (payload.message_type !== MessageType.system) narrator.hear(group, message, payload)
  })

  groups.onLeft(({ id, type }) => {
    if (type !== GroupType.game) return
    gameGroups.refresh(id)
    if (!groups.byId(id)) narrator.forget(id)
  })

  accounts.onNewLooks((userId) => {
    for (const { id, type } of groups.ofPerson(userId)) if (type === GroupType.game) gameGroups.refresh(id)
  })

  app.get<{ Params: { name: string } }>('/files/games/:name', async ({ params }, reply) => {
    const file = media.get(params.name)
    if (!file) throw new Refusal(404, 'This file doesn’t exist.')
    return sendMedia(reply, file, types[extname(params.name)]!)
  })

  app.get<{ Params: { id: string } }>('/files/games/voices/:id.wav', async ({ params }, reply) => {
    const sound = await speaker.speak(params.id)
    if (!sound) throw new Refusal(404, 'This recording doesn’t exist.')
    return sendMedia(reply, sound, 'audio/wav')
  })

  app.get<{ Params: { id: string } }>('/files/games/posters/:id.jpg', async ({ params }, reply) => {
    const picture = await posters.picture(params.id, gameById)
    if (!picture) throw new Refusal(404, 'This image doesn’t exist.')
    return reply
      .type('image/jpeg')
      .header('Cache-Control', 'public, max-age=86400')
      .send(Buffer.from(picture))
  })

  /** People begin with whichever they like. */
  serve(backend, createDefaultGame, () => ({ success: false, message: 'Choose a game from the list.' }))

  serve(backend, getGameTopicConfig, () => ({
    success: true,
    config: [
      { topic: 'persona', selected: true },
      { topic: 'script', selected: false },
    ],
  }))

  serve(backend, getGameListByShowType, (_, { id }, { request }) => {
    const records = [...games]
      .sort((one, other) => other.activity - one.activity)
      .map((game) => catalogueRecord(game, backend.originOf(request), gameGroups.ownGroupOf(id, game.id)))
    const [first, second] = [records.slice(0, 6), records.slice(6, 12)]
    return { success: true, data_type_1: first.slice(0, 3), data_type_2: first, data_type_3: second }
  })

  serve(backend, getGameList, ({ page, page_size: size, game_category: category }, { id }, { request }) => {
    if (page < 1 || size < 1 || size > 100) throw new Refusal(400, 'This page doesn’t exist.')
    const listed = games.filter((game) => game.category === category)
    return {
      success: true,
      data: listed
        .slice((page - 1) * size, page * size)
        .map((game) => catalogueRecord(game, backend.originOf(request), gameGroups.ownGroupOf(id, game.id))),
      pagination: {
        total: listed.length,
        page,
        page_size: size,
        total_pages: Math.ceil(listed.length / size),
      },
    }
  })

  serve(backend, getGameInfo, ({ game_id }, { id }, { request }) => {
    const game = found(gameById(game_id))
    const own = gameGroups.ownGroupOf(id, game.id)
    const { id: line, duration } = speaker.prepare('narrator', game.intro, introductionOf(game))
    const game_info = {
      ...catalogueRecord(game, backend.originOf(request)),
      game_intro_tts: {
        uri: `${backend.originOf(request)}/files/games/${voiceFile(line)}`,
        duration,
        format: 'wav',
      },
    }
    return {
      success: true,
      data: { game_info, game_group_id: own?.id ?? '', game_agora_group_id: own?.imId ?? '' },
    }
  })

  serve(backend, checkUserGameGroup, ({ game_id, parent_agora_group_id: parentId }, person, { request }) => {
    const parent = membership.groupFor(person, groups.byIm(parentId))
    const game = found(gameById(game_id))
    if (!gameGroups.runningIn(parent.id, game.id)) return { success: false, message: '' }
    const reason = 'This group is already playing “{1}”. You can join in there.'
    return { success: true, message: textIn(languageOf(request.headers), reason, game.name) }
  })

  const pay = ({ id, name, members }: Group) =>
    backend.credits.spend(members[0]!.userId, { mode: 'game', title: name, conversationId: id })

  /** Paid for, set up and begun. Of what can't be paid nothing has happened, and waiting for friends costs nothing. */
  const begin = (game: Game, host: Host, parent: Group | undefined, more: Beginning): Group | Shortage =>
    backend.store.together(() => {
      const shortage = backend.credits.shortageFor(host.id, 'game')
      if (shortage) return shortage
      const group = gameGroups.create(game, host, parent, more)
      if (!more.waitsForFriends) pay(group)
      narrator.begin(group, game, host.username)
      return group
    })

  /** Players are also in the group from which the game was started. */
  const comeIn = (group: Group, parent: Group | undefined, person: Account): void => {
    if (isMember(group, person.id)) return
    gameGroups.checkPlace(group)
    const entered = parent ? [parent, group] : [group]
    for (const each of entered) membership.checkMayJoin(each, person)
    for (const each of entered) membership.join(each, person, 'share_code')
    gameGroups.refresh(group.id)
    if (group.extension.is_game_exp_group_unlocked !== false) return
    gameGroups.dress(group.id, { is_game_exp_group_unlocked: true })
    // Whoever was invited plays, though the host's credits may be gone by now.
    pay(group)
    narrator.unlock(group)
  }

  /** The app opens the room at once: the group and its extension are whole when the answer leaves. */
  serve(backend, createGameGroup, async (asked, person, { request }) => {
    const game = found(gameById(asked.game_id))
    const parentId = asked.parent_agora_group_id
    // The app asks for this type when friends are about to be invited.
    const isForFriends = asked.group_type === GroupType.game
    const findParent = () => {
      const group = parentId ? membership.groupFor(person, groups.byIm(parentId)) : undefined
      // Into the host's own chat with the assistant they don't come.
      return isForFriends && group?.type === GroupType.assistant ? undefined : group
    }
    const parent = findParent()
    const refuse = ({ limit }: Shortage) => ({
      payment_type: limit === 'credits' ? 'insufficient_points' : 'insufficient_grade',
    })
    const latest = () =>
      parent ? gameGroups.runningIn(parent.id, game.id) : gameGroups.ownGroupOf(person.id, game.id)
    const before = latest()
    const isNews =
      before && !isMember(before, person.id) && Date.now() - Date.parse(before.createdAt) < timeToShow
    const shortage = backend.credits.shortageFor(person.id, 'game')
    if (shortage) return refuse(shortage)
    await new Promise((resolve) => setTimeout(resolve, settings.isHurried ? 0 : 2500))
    // Whoever has left the group meanwhile, or deleted their account, wants no game.
    backend.userOf(request)
    findParent()
    const waitsForFriends = isForFriends && !parent
    // A friend has just begun the same story here, or the same person has asked once more: one is enough.
    const made = latest()
    const isThere = made && (isNews || made.id !== before?.id)
    if (isThere) comeIn(made, parent, person)
    const begun = isThere
      ? made
      : begin(game, person, parent, { origin: backend.originOf(request), waitsForFriends })
    if ('limit' in begun) return refuse(begun)
    return {
      cooperation_game_group_id: begun.id,
      third_chat_group_id: begun.imId,
      game_group_share_code: begun.shareCode,
      payment_type: 'play_now',
    }
  })

  /** The one that most people play and that this group doesn't play already. */
  backend.offerGame = (host, parent, origin) => {
    const [game] = games
      .filter(({ id, isForAdults }) => !isForAdults && !gameGroups.runningIn(parent.id, id))
      .sort((one, other) => other.activity - one.activity)
    const begun = game && begin(game, host, parent, { origin, announcerId: assistantId })
    return begun && 'limit' in begun ? begun : undefined
  }

  const gameFor = (
    person: { id: string },
    id: string | null | undefined,
    code: string | null | undefined,
  ): Group => {
    const group = id ? groups.byId(id) : groups.byCode(code ?? '')
    if (group === 'gone') throw new Refusal(410, 'This game is over.')
    if (!group) throw new Refusal(404, 'This game no longer exists. Ask for a new invitation.')
    if (group.type !== GroupType.game) throw new Refusal(409, 'This invitation isn’t for a game.')
    const parent = groups.byId(group.parentId ?? '')
    // Without a code one has to be in the group where the game was announced.
    if (
      id &&
      code !== group.shareCode &&
      !isMember(group, person.id) &&
      !(parent && isMember(parent, person.id))
    ) {
      throw new Refusal(403, 'You need an invitation to join this game.')
    }
    return group
  }

  serve(backend, joinGameGroup, ({ group_id, group_share_code }, person) => {
    const group = gameFor(person, group_id, group_share_code)
    const announcedIn = groups.byId(group.parentId ?? '')
    // Friends who come to a game don't come into its host's own chat with the assistant.
    const parent = announcedIn?.type === GroupType.assistant ? undefined : announcedIn
    comeIn(group, parent, person)
    const data = { parent_group_name: parent?.name ?? null, parent_agora_group_id: parent?.imId ?? null }
    return { success: true, message: '', data }
  })

  serve(backend, getGroupGameInfo, ({ agora_group_id }, person) => {
    const parent = membership.groupFor(person, groups.byIm(agora_group_id))
    return {
      data: gameGroups.allRunningIn(parent.id).map((group) => gameGroups.runningRecord(group, person.id)),
    }
  })

  serve(backend, helpMeToAnswer, ({ third_chat_group_id }, person) => {
    const group = membership.groupFor(person, groups.byIm(third_chat_group_id))
    return { success: true, data: { replies: narrator.suggest(group.id) } }
  })

  serve(backend, quitSingleGameGroup, ({ third_chat_group_id }, person) => {
    const group = groups.byIm(third_chat_group_id)
    // Whoever asks again without an answer has left it already.
    if (!group || !isMember(group, person.id)) return { success: true, message: '' }
    if (group.type !== GroupType.game) throw new Refusal(409, 'This isn’t a game.')
    membership.leave(group, person.id)
    return { success: true, message: '' }
  })
}

const byId = new Map(games.map((game) => [game.id, game]))
function gameById(id: string) {
  return byId.get(id)
}

function found<T>(game: T | undefined): T {
  if (!game) throw new Refusal(404, 'This game is no longer available.')
  return game
}
