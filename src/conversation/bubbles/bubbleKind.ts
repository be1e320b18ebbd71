/*
 * Maps a message to the name of its bubble, mainly by the kind of its body. Game rooms take other
 * branches for notices, files, scene transfers and narrator texts, while the remaining kinds give
 * the same result in both places. Helpers refine notices, files and products by looking at the
 * notification type, the generated output, the attached media or the message type.
 */
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { GroupChatMessageType } from '../../model/message/GroupChatMessageType'
import type { FilesBody } from '../../model/message/MessageBody'

export type BubbleKind =
  | 'hidden'
  /** Needs a newer version of the app. */
  | 'update'
  | 'system'
  | 'text'
  | 'spokenText'
  | 'files'
  | 'share'
  | 'template'
  | 'product'
  | 'forwardedProduct'
  | 'gameCard'
  | GameBubbleKind

/** Bubbles that only exist in game rooms. */
export type GameBubbleKind =
  | 'gameCharacter'
  | 'gameProfile'
  | 'gameCredits'
  | 'gameInvitation'
  | 'gameIntroduction'
  | 'gameNarrator'
  | 'gameNotice'
  | 'gameImages'
  | 'gameVideos'
  | 'generatedImage'
  | 'generatedVideo'
  | 'generatedFirstFrame'

/** Returns the kind of bubble that shows a message. Game rooms have some of their own. */
export function bubbleKind(message: GroupChatMessageModel, isGameRoom: boolean): BubbleKind {
  const { body } = message
  switch (body.kind) {
    case 'unknown':
      return 'update'
    case 'taskConfirmation':
    case 'taskStarted':
      return 'hidden'
    case 'notice':
      return isGameRoom ? getGameNoticeKind(message) : 'system'
    case 'game':
      return 'gameCard'
    case 'voice':
      return 'spokenText'
    case 'files':
      return isGameRoom ? getGameFilesKind(body) : 'files'
    case 'image':
    case 'video':
      return getProductKind(message)
    case 'report':
    case 'slides':
      // A shared document stays a 'share' even in a retweet, because the message type is only
      // looked at afterwards.
      return body.isShared ? 'share' : getProductKind(message)
    case 'news':
      return 'share'
    case 'template':
      return 'template'
    case 'sceneTransfer':
      return isGameRoom ? 'gameIntroduction' : 'text'
    default:
      // Body kinds without a case of their own end up here. The narrator is recognized by its
      // notification type, and only in a game room.
      return isGameRoom && message.notification_type === 'game_narrator' ? 'gameNarrator' : 'text'
  }
}

const getProductKind = ({ message_type: type }: GroupChatMessageModel): BubbleKind =>
  type === GroupChatMessageType.retweet ? 'forwardedProduct' : 'product'

/**
 * The key type includes undefined, so that a notice without a notification type can be looked up
 * directly.
 */
const gameNoticeKinds = new Map<string | undefined, BubbleKind>([
  ['npc_hook', 'gameCharacter'],
  ['set_profile', 'gameProfile'],
  ['game_aigc_insufficient_credits', 'gameCredits'],
  ['invite_message', 'gameInvitation'],
  ['chapter_introduction', 'gameIntroduction'],
  ['game_introduction', 'gameIntroduction'],
  ['game_start', 'hidden'],
  ['game_transition', 'hidden'],
  ['game_finished', 'hidden'],
])

function getGameNoticeKind({
  notification_type: notice,
  output_params: output,
}: GroupChatMessageModel): BubbleKind {
  // Types missing from the map get the general bubble: 'npc_hook' gives 'gameCharacter', while an
  // unlisted or undefined type gives 'gameNotice'.
  if (notice !== 'game_aigc_generated') return gameNoticeKinds.get(notice) ?? 'gameNotice'
  if (output?.type === 'image') return output.uri ? 'generatedImage' : 'hidden'
  if (output?.type === 'video') return 'generatedVideo'
  // Other output types, such as 'audio', are hidden, and so is a notice without any output.
  return output?.type === 'first_frame_image' ? 'generatedFirstFrame' : 'hidden'
}

function getGameFilesKind({ videos, images }: FilesBody): BubbleKind {
  // Videos win over images: one video and three images give 'gameVideos'. With neither, the
  // ordinary files bubble is used.
  if (videos.length > 0) return 'gameVideos'
  return images.length > 0 ? 'gameImages' : 'files'
}
