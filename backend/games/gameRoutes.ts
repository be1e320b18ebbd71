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
import type { CreditShortage } from '../credits/Credits'
import { sendMedia } from '../files/sendMedia'
import { GroupMembership } from '../groups/GroupMembership'
import { assistantId, type Group, isMember } from '../groups/Groups'
import { MessageType } from '../groups/MessagePayload'
import { accountIdFromIm } from '../messaging/imUserId'
import { Refusal } from '../Refusal'
import { serve } from '../serve'
import { requestLanguage, translate } from '../translate'
import { type Game, games } from './catalogue'
import { GameGroups, type Host, type NewGameOptions } from './GameGroups'
import { toCatalogueRecord } from './gameRecords'
import { introductionVoiceId, Narrator, type StoryRoom, voiceFileName } from './Narrator'
import { Posters } from './Posters'
import { TextToSpeech } from './voices/TextToSpeech'

/** How long a new game may take to show on the phones of friends, in milliseconds. */
const duplicateGameWindowMs = 10_000
const mediaFolder = new URL('./media/', import.meta.url)
const contentTypes: Record<string, string> = {
  '.webp': 'image/webp',
  '.mp4': 'video/mp4',
  '.mp3': 'audio/mpeg',
}

/** The catalogue of story games, the groups in which they are played, and their narrator. */
export function gameRoutes(backend: Backend): void {
  const { accounts, app, groups, groupMessages, messaging, settings } = backend
  const membership = new GroupMembership(backend)
  const closing = new AbortController()
  const gameGroups = new GameGroups(backend)
  const speaker = new TextToSpeech(backend.store)
  const media = new Map(
    readdirSync(mediaFolder).map((name) => [name, readFileSync(new URL(name, mediaFolder))]),
  )
  const posters = new Posters(backend, (game) => media.get(`${game.id}.webp`)!)
  const stage: StoryRoom = {
    gameById,
    updateExtension: (group, change) => gameGroups.updateExtension(group.id, change),
    mediaUrl: (group, file) => gameGroups.mediaUrl(group, file),
    payForVideo: (group, game) => gameGroups.payForVideo(group, game),
    createPoster: (group, game, ending) => gameGroups.mediaUrl(group, posters.create(group, game, ending)),
    shouldAskForPortrait: (group) => posters.shouldAskForPortrait(group),
  }
  const narrator = new Narrator(backend, stage, speaker, closing.signal)
  app.addHook('preClose', async () => closing.abort())
  app.addHook('onClose', async () => {
    speaker.close()
    posters.close()
  })
  app.addHook('onReady', async () => narrator.resume())

  messaging.onMessage((message) => {
    const group = groups.byImId(message.groupId)
    if (group?.type !== GroupType.game || accountIdFromIm(message.from) === assistantId) return
    const payload = groupMessages.parsePayload(message)
    if (payload.message_type !== MessageType.system) narrator.handlePlayerMessage(group, message, payload)
  })

  groups.onLeft(({ id, type }) => {
    if (type !== GroupType.game) return
    gameGroups.updateMembers(id)
    if (!groups.byId(id)) narrator.clear(id)
  })

  accounts.onProfileChange((userId) => {
    for (const { id, type } of groups.ofUser(userId))
      if (type === GroupType.game) gameGroups.updateMembers(id)
  })

  app.get<{ Params: { name: string } }>('/files/games/:name', async ({ params }, reply) => {
    const file = media.get(params.name)
    if (!file) throw new Refusal(404, 'This file doesn’t exist.')
    return sendMedia(reply, file, contentTypes[extname(params.name)]!)
  })

  app.get<{ Params: { id: string } }>('/files/games/voices/:id.wav', async ({ params }, reply) => {
    const sound = await speaker.synthesize(params.id)
    if (!sound) throw new Refusal(404, 'This recording doesn’t exist.')
    return sendMedia(reply, sound, 'audio/wav')
  })

  app.get<{ Params: { id: string } }>('/files/games/posters/:id.jpg', async ({ params }, reply) => {
    const picture = await posters.renderJpeg(params.id, gameById)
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
      .sort((one, other) => other.activePlayers - one.activePlayers)
      .map((game) =>
        toCatalogueRecord(game, backend.originOf(request), gameGroups.findSoloGroup(id, game.id)),
      )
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
        .map((game) =>
          toCatalogueRecord(game, backend.originOf(request), gameGroups.findSoloGroup(id, game.id)),
        ),
      pagination: {
        total: listed.length,
        page,
        page_size: size,
        total_pages: Math.ceil(listed.length / size),
      },
    }
  })

  serve(backend, getGameInfo, ({ game_id }, { id }, { request }) => {
    const game = requireGame(gameById(game_id))
    const own = gameGroups.findSoloGroup(id, game.id)
    const { id: line, duration } = speaker.prepare('narrator', game.intro, introductionVoiceId(game))
    const game_info = {
      ...toCatalogueRecord(game, backend.originOf(request)),
      game_intro_tts: {
        uri: `${backend.originOf(request)}/files/games/${voiceFileName(line)}`,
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
    const parent = membership.requireGroup(person, groups.byImId(parentId))
    const game = requireGame(gameById(game_id))
    if (!gameGroups.findRunning(parent.id, game.id)) return { success: false, message: '' }
    const reason = 'This group is already playing “{1}”. You can join in there.'
    return { success: true, message: translate(requestLanguage(request.headers), reason, game.name) }
  })

  const pay = ({ id, name, members }: Group) =>
    backend.credits.spend(members[0]!.userId, { mode: 'game', title: name, conversationId: id })

  /** Paid for, set up and begun. Of what can't be paid nothing has happened, and waiting for friends costs nothing. */
  const begin = (
    game: Game,
    host: Host,
    parent: Group | undefined,
    more: NewGameOptions,
  ): Group | CreditShortage =>
    backend.store.transaction(() => {
      const shortage = backend.credits.shortageFor(host.id, 'game')
      if (shortage) return shortage
      const group = gameGroups.create(game, host, parent, more)
      if (!more.waitsForFriends) pay(group)
      narrator.start(group, game, host.username)
      return group
    })

  /** Players are also in the group from which the game was started. */
  const comeIn = (group: Group, parent: Group | undefined, person: Account): void => {
    if (isMember(group, person.id)) return
    gameGroups.checkCanJoin(group)
    const entered = parent ? [parent, group] : [group]
    for (const each of entered) membership.checkCanJoin(each, person)
    for (const each of entered) membership.join(each, person, 'share_code')
    gameGroups.updateMembers(group.id)
    if (group.extension.is_game_exp_group_unlocked !== false) return
    gameGroups.updateExtension(group.id, { is_game_exp_group_unlocked: true })
    // Whoever was invited plays, though the host's credits may be gone by now.
    pay(group)
    narrator.unlock(group)
  }

  /** The app opens the room at once: the group and its extension are whole when the answer leaves. */
  serve(backend, createGameGroup, async (asked, person, { request }) => {
    const game = requireGame(gameById(asked.game_id))
    const parentId = asked.parent_agora_group_id
    // The app asks for this type when friends are about to be invited.
    const isForFriends = asked.group_type === GroupType.game
    const findParent = () => {
      const group = parentId ? membership.requireGroup(person, groups.byImId(parentId)) : undefined
      // Into the host's own chat with the assistant they don't come.
      return isForFriends && group?.type === GroupType.assistant ? undefined : group
    }
    const parent = findParent()
    const refuse = ({ limit }: CreditShortage) => ({
      payment_type: limit === 'credits' ? 'insufficient_points' : 'insufficient_grade',
    })
    const latest = () =>
      parent ? gameGroups.findRunning(parent.id, game.id) : gameGroups.findSoloGroup(person.id, game.id)
    const before = latest()
    const isNews =
      before &&
      !isMember(before, person.id) &&
      Date.now() - Date.parse(before.createdAt) < duplicateGameWindowMs
    const shortage = backend.credits.shortageFor(person.id, 'game')
    if (shortage) return refuse(shortage)
    await new Promise((resolve) => setTimeout(resolve, settings.skipsDelays ? 0 : 2500))
    // Whoever has left the group meanwhile, or deleted their account, wants no game.
    backend.requireUser(request)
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
  backend.startGame = (host, parent, origin) => {
    const [game] = games
      .filter(({ id, isForAdults }) => !isForAdults && !gameGroups.findRunning(parent.id, id))
      .sort((one, other) => other.activePlayers - one.activePlayers)
    const begun = game && begin(game, host, parent, { origin, announcerId: assistantId })
    return begun && 'limit' in begun ? begun : undefined
  }

  const gameFor = (
    person: { id: string },
    id: string | null | undefined,
    code: string | null | undefined,
  ): Group => {
    const group = id ? groups.byId(id) : groups.byShareCode(code ?? '')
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
    const parent = membership.requireGroup(person, groups.byImId(agora_group_id))
    return {
      data: gameGroups.allRunning(parent.id).map((group) => gameGroups.toRunningRecord(group, person.id)),
    }
  })

  serve(backend, helpMeToAnswer, ({ third_chat_group_id }, person) => {
    const group = membership.requireGroup(person, groups.byImId(third_chat_group_id))
    return { success: true, data: { replies: narrator.suggestReplies(group.id) } }
  })

  serve(backend, quitSingleGameGroup, ({ third_chat_group_id }, person) => {
    const group = groups.byImId(third_chat_group_id)
    // Whoever asks again without an answer has left it already.
    if (!group || !isMember(group, person.id)) return { success: true, message: '' }
    if (group.type !== GroupType.game) throw new Refusal(409, 'This isn’t a game.')
    membership.leave(group, person.id)
    return { success: true, message: '' }
  })
}

const gamesById = new Map(games.map((game) => [game.id, game]))
function gameById(id: string) {
  return gamesById.get(id)
}

function requireGame<T>(game: T | undefined): T {
  if (!game) throw new Refusal(404, 'This game is no longer available.')
  return game
}
