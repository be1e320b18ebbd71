import { objectIn } from '../../core/json/Codec'
import { phrase } from '../../l10n/phrase'
import { S } from '../../l10n/S'
import { productIn } from '../product/GroupCreateMessageModel'
import { formatParentContent } from './formatParentContent'
import { AttachmentCode } from './GroupChatAttachmentsModel'
import type { GroupChatMessageModel } from './GroupChatMessageModel'
import { GroupChatMessageType } from './GroupChatMessageType'
import { inPlainWords } from './inPlainWords'
import type { FilesBody } from './MessageBody'

/**
 * A message in one line, for where nothing of it can be drawn: the list of conversations, a notification. Empty for
 * one that has nothing to say there.
 */
export function summaryOf(message: GroupChatMessageModel): string {
  const { body, notification_type: notification } = message
  if (body.kind === 'unknown') return S.current.thisMessageRequiresTheLatestVersion
  const event = gameEvents.get(notification)
  if (event) return event(message)

  const isForwarded = message.message_type === GroupChatMessageType.retweet
  switch (body.kind) {
    case 'decision':
      return ''
    case 'photo':
      return isForwarded ? S.current.forward : S.current.image
    case 'film':
      return isForwarded ? S.current.forward : S.current.video
    case 'template':
      return isForwarded ? S.current.forward : S.current.filters
    case 'beginning':
      return message.isGenerateTemp ? S.current.filters : (message.payload?.title ?? '')
    case 'files':
      return captionOf(message) || nameOf(body, message)
    case 'report':
    case 'slides':
      // A card that somebody has made of it tells what it is about.
      if (isForwarded && !body.isShared) return S.current.forward
      return body.title || S.current.share
    case 'news':
      return body.title || S.current.share
    default:
      return message.game_info?.game?.gameName ?? statusIn(message) ?? captionOf(message)
  }
}

/** False for what has happened, of which nobody speaks. */
export const isSpoken = ({ body, notification_type: notification }: GroupChatMessageModel): boolean =>
  body.kind !== 'unknown' && body.kind !== 'notice' && !gameEvents.has(notification)

/** What a message says beside a picture or sign of what it brings; empty when that picture is all. */
export function captionOf(message: GroupChatMessageModel): string {
  const { body, payload } = message
  switch (body.kind) {
    case 'photo':
    case 'film':
    case 'report':
    case 'slides':
    case 'news':
      return body.title
    case 'template':
      return body.name
    case 'files':
      return (typeInGame(message) ? '' : readable(message)) || (payload?.title ?? '')
    default:
      return readable(message)
  }
}

const readable = (message: GroupChatMessageModel) =>
  inPlainWords(formatParentContent(message.content), message)

/** Games describe a picture or film in the text, as "image" or "video". */
const typeInGame = ({ rawContent }: GroupChatMessageModel) => productIn(rawContent)?.vtype

function nameOf({ photos, films, sounds, others }: FilesBody, message: GroupChatMessageModel): string {
  const type = typeInGame(message)
  if (type === 'image' || photos.length > 0) return S.current.image
  if (type === 'video' || films.length > 0 || sounds.length > 0) return S.current.video
  const [file] = others
  if (!file) return ''
  if (file.attachment_type === AttachmentCode.video) return S.current.video
  return typeof file.file_name === 'string' && file.file_name ? file.file_name : S.current.file
}

/** What happens in a game, by its `notification_type`. */
const gameEvents = new Map<string | undefined, (message: GroupChatMessageModel) => string>([
  ['game_finished', () => phrase.statement(S.current.game, S.current.ended)],
  ['game_start', () => phrase.request(S.current.goStart, S.current.game)],
  ['game_version_low', () => S.current.yourAppVersionIsOutdatedPleaseUpdateToPlayTheGame],
  ['game_aigc_generated_start', () => S.current.generatingScenesForTheStory],
  [
    'game_aigc_generated',
    ({ output_params }) =>
      output_params?.type === 'video' ? S.current.sceneVideoGenerated : S.current.sceneImageGenerated,
  ],
  ['set_profile', () => S.current.createCharacter],
])

/** The assistant may tell of changed tasks by an object in place of a text: the first one then stands for all. */
function statusIn(message: GroupChatMessageModel): string | undefined {
  const isAnswer = message.message_type === GroupChatMessageType.assistantReply || message.isByAssistant
  const status = isAnswer ? objectIn(message.content) : undefined
  const lists = [status?.update_task_items, status?.add_task_items].filter((list) => list !== undefined)
  // Any other object is the answer itself: somebody has asked for JSON.
  if (lists.length === 0 || !lists.every(Array.isArray)) return undefined
  const [item] = lists.flat()
  if (item) return String(item.title ?? '')
  return (
    message.payload?.title ??
    S.current.atPresentThereIsNoConsensusOnTheTasksToBeDoneFeelFreeToDiscussFurtherAndAskQuestionsIfYouHaveAny
  )
}
