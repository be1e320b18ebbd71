/*
 * Maps a message to the kind of bubble that displays it, without rendering anything. `bubbleKind`
 * goes through an ordered list of rules and passes game room notices and attachments on to two
 * helpers. Since the first match wins, moving a rule can change the result for messages that fit
 * several.
 */
import { GroupAssistantActionType } from '../../model/message/GroupAssistantActionType'
import { getFileType } from '../../model/message/GroupChatAttachmentsModel'
import { GroupChatMessageContentType } from '../../model/message/GroupChatMessageContentType'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { GroupChatMessageType } from '../../model/message/GroupChatMessageType'
import { isKnownMessage } from '../../model/message/isKnownMessage'

export type BubbleKind =
  | 'hidden'
  /** This version of the app can't show it. */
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

/** Only game rooms have these. */
export type GameBubbleKind =
  | 'gameCharacter'
  | 'gameProfile'
  | 'gameCredits'
  | 'gameInvitation'
  | 'gameIntroduction'
  | 'gameNarrator'
  | 'gameNotice'
  | 'gamePhotos'
  | 'gameFilms'
  | 'madePicture'
  | 'madeFilm'
  | 'madeFirstFrame'

const { system, game_card, scene_transfer, retweet } = GroupChatMessageType
const contents = GroupChatMessageContentType
/**
 * Typed as `unknown[]` so that `includes` accepts a content type of any type, including a missing
 * one.
 */
const files: unknown[] = [contents.file, contents.textAndFile, contents.richText]
const shares: unknown[] = [contents.shareNews, contents.shareReport, contents.shareSlides]

/** Which bubble shows a message. The first rule that applies decides. */
export function bubbleKind(message: GroupChatMessageModel, isGameRoom: boolean): BubbleKind {
  const { assistant_action_type: action, content_type: content, message_type: type, productStatus } = message
  if (action === GroupAssistantActionType.confirmed || action === GroupAssistantActionType.canceled) {
    return 'hidden'
  }
  if (productStatus === 'error') return 'hidden'
  // Comes after the rules above, so that a message to be hidden never asks for an update.
  if (!isKnownMessage(message)) return 'update'
  // Has to precede the status check below, which would hide a finished template whose status isn't
  // "none".
  if (action === GroupAssistantActionType.templateEnd) return 'template'
  // The product comes as a message of its own.
  if (productStatus !== 'none') return 'hidden'
  if (type === system) return isGameRoom ? gameNotice(message) : 'system'
  // A game card without `game_info` falls through and may end up as plain text.
  if (type === game_card && message.game_info) return 'gameCard'
  if (type === scene_transfer && isGameRoom) return 'gameIntroduction'
  // Stands before the product and file rules, so such a message keeps this bubble even with files
  // attached.
  if (message.inputType === 1) return 'spokenText'
  if (message.productType !== 'none') return type === retweet ? 'forwardedProduct' : 'product'
  if (files.includes(content)) return isGameRoom ? gameFiles(message) : 'files'
  if (shares.includes(content)) return 'share'
  if (content === contents.shareTemplate) return 'template'
  return isGameRoom && message.notification_type === 'game_narrator' ? 'gameNarrator' : 'text'
}

/**
 * The key type includes undefined, so a message without a notification type can be looked up
 * directly and gets the fallback.
 */
const gameNotices = new Map<string | undefined, BubbleKind>([
  ['npc_hook', 'gameCharacter'],
  ['set_profile', 'gameProfile'],
  ['game_aigc_insufficient_credits', 'gameCredits'],
  ['invite_message', 'gameInvitation'],
  ['chapter_introduction', 'gameIntroduction'],
  ['game_introduction', 'gameIntroduction'],
])

/**
 * Generated media is judged by its output: an image without a `uri` is hidden, and an unknown or
 * missing type becomes "gameNotice".
 */
function gameNotice({ notification_type: notice, output_params: output }: GroupChatMessageModel): BubbleKind {
  if (notice !== 'game_aigc_generated') return gameNotices.get(notice) ?? 'gameNotice'
  if (output?.type === 'image') return output.uri ? 'madePicture' : 'hidden'
  if (output?.type === 'video') return 'madeFilm'
  return output?.type === 'first_frame_image' ? 'madeFirstFrame' : 'gameNotice'
}

/**
 * One video is enough: types "image" and "video" together give "gameFilms". With no attachments
 * the list is empty and the result is "files".
 */
function gameFiles({ attachments = [], rawContent = '' }: GroupChatMessageModel): BubbleKind {
  const types = attachments.map((attachment) => getFileType(attachment, rawContent))
  if (types.includes('video')) return 'gameFilms'
  return types.includes('image') ? 'gamePhotos' : 'files'
}
