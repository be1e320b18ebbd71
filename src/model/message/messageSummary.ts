import { parseJsonObject } from '../../core/json/Codec'
import { phrase } from '../../l10n/phrase'
import { S } from '../../l10n/S'
import { parseProduct } from '../product/GroupCreateMessageModel'
import { extractContentText } from './extractContentText'
import { AttachmentCode } from './GroupChatAttachmentsModel'
import type { GroupChatMessageModel } from './GroupChatMessageModel'
import { GroupChatMessageType } from './GroupChatMessageType'
import type { FilesBody } from './MessageBody'
import { toPlainText } from './toPlainText'

/**
 * One-line text summary of a message, for the list of conversations and for screen readers. Empty for messages that
 * aren't mentioned there.
 */
export function messageSummary(message: GroupChatMessageModel): string {
  const { body, notification_type: notification } = message
  if (body.kind === 'unknown') return S.current.thisMessageRequiresTheLatestVersion
  const gameEventText = gameEventTexts.get(notification)
  if (gameEventText) return gameEventText(message)

  const isForwarded = message.message_type === GroupChatMessageType.retweet
  switch (body.kind) {
    case 'taskConfirmation':
      return ''
    case 'image':
      return isForwarded ? S.current.forward : S.current.image
    case 'video':
      return isForwarded ? S.current.forward : S.current.video
    case 'template':
      return isForwarded ? S.current.forward : S.current.filters
    case 'taskStarted':
      return message.isGenerateTemp ? S.current.filters : (message.payload?.title ?? '')
    case 'files':
      return messageTitleOrText(message) || filesLabel(body, message)
    case 'report':
    case 'slides':
      // Cards shared by members show the title instead.
      if (isForwarded && !body.isShared) return S.current.forward
      return body.title || S.current.share
    case 'news':
      return body.title || S.current.share
    default:
      return message.game_info?.game?.gameName ?? taskUpdateText(message) ?? messageTitleOrText(message)
  }
}

/** False for notices and events, which have no sender to name. */
export const summaryNeedsSender = ({
  body,
  notification_type: notification,
}: GroupChatMessageModel): boolean =>
  body.kind !== 'unknown' && body.kind !== 'notice' && !gameEventTexts.has(notification)

/** The text to show next to the message's thumbnail or icon. Empty if the message has no text. */
export function messageTitleOrText(message: GroupChatMessageModel): string {
  const { body, payload } = message
  switch (body.kind) {
    case 'image':
    case 'video':
    case 'report':
    case 'slides':
    case 'news':
      return body.title
    case 'template':
      return body.name
    case 'files':
      return (gameMediaType(message) ? '' : readableText(message)) || (payload?.title ?? '')
    default:
      return readableText(message)
  }
}

const readableText = (message: GroupChatMessageModel) =>
  toPlainText(extractContentText(message.content), message)

/** "image" or "video" for media in games, which is described as JSON in the message's text. */
const gameMediaType = ({ rawContent }: GroupChatMessageModel) => parseProduct(rawContent)?.vtype

function filesLabel(
  { images, videos, audios, otherFiles }: FilesBody,
  message: GroupChatMessageModel,
): string {
  const type = gameMediaType(message)
  if (type === 'image' || images.length > 0) return S.current.image
  if (type === 'video' || videos.length > 0 || audios.length > 0) return S.current.video
  const [file] = otherFiles
  if (!file) return ''
  if (file.attachment_type === AttachmentCode.video) return S.current.video
  return typeof file.file_name === 'string' && file.file_name ? file.file_name : S.current.file
}

/** Summaries of game events by `notification_type`. */
const gameEventTexts = new Map<string | undefined, (message: GroupChatMessageModel) => string>([
  ['game_finished', () => phrase.statement(S.current.game, S.current.ended)],
  ['game_start', () => phrase.imperative(S.current.goStart, S.current.game)],
  ['game_version_low', () => S.current.yourAppVersionIsOutdatedPleaseUpdateToPlayTheGame],
  ['game_aigc_generated_start', () => S.current.generatingScenesForTheStory],
  [
    'game_aigc_generated',
    ({ output_params }) =>
      output_params?.type === 'video' ? S.current.sceneVideoGenerated : S.current.sceneImageGenerated,
  ],
  ['set_profile', () => S.current.createCharacter],
])

/**
 * The first task, if the assistant has sent changed tasks as JSON instead of text. Undefined for all other messages.
 */
function taskUpdateText(message: GroupChatMessageModel): string | undefined {
  const isAnswer = message.message_type === GroupChatMessageType.assistantReply || message.isByAssistant
  const update = isAnswer ? parseJsonObject(message.content) : undefined
  const lists = [update?.update_task_items, update?.add_task_items].filter((list) => list !== undefined)
  const isTaskUpdate = lists.length > 0 && lists.every(Array.isArray)
  // Any other JSON is the answer itself, because a user asked for JSON.
  if (!isTaskUpdate) return undefined
  const [firstTask] = lists.flat()
  if (firstTask) return String(firstTask.title ?? '')
  return (
    message.payload?.title ??
    S.current.atPresentThereIsNoConsensusOnTheTasksToBeDoneFeelFreeToDiscussFurtherAndAskQuestionsIfYouHaveAny
  )
}
