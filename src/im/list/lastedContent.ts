/*
 * Turns the last message of a conversation into the sender and text of a preview line.
 * `lastedContent` reads the message into a model, lets notices go first, leaves out confirmed and
 * canceled assistant actions, and then has `textOf` choose by content type. `chatText` and
 * `fileText` handle the types that need more than one field. If `textOf` gives undefined, the
 * message has no line at all, whereas an empty string is still a text and keeps its sender.
 */
import { objectIn } from '../../core/json/Codec'
import { phrase } from '../../l10n/phrase'
import { S } from '../../l10n/S'
import { GroupAssistantActionType } from '../../model/message/GroupAssistantActionType'
import { AttachmentCode, getFileType } from '../../model/message/GroupChatAttachmentsModel'
import { GroupChatMessageContentType } from '../../model/message/GroupChatMessageContentType'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { GroupChatMessageType } from '../../model/message/GroupChatMessageType'
import { inPlainWords } from '../../model/message/inPlainWords'
import { readMessage } from '../../model/message/readMessage'
import type { ImMessage } from '../../platform/im/ImClient'
import { AgoraAboutUtils } from '../AgoraAboutUtils'

/** Apart, for each may run in a direction of its own. */
interface LastLine {
  /** As "Ann:"; empty for what nobody has said. */
  sender: string
  text: string
}

const nothing: LastLine = { sender: '', text: '' }

/** A conversation's last message in one line; empty for one that says nothing in a list. */
export function lastedContent(message: ImMessage | undefined): LastLine {
  const model = message && readMessage(message)
  if (!model) return nothing
  // With `||`, an empty string from the first check also passes on to `gameNotice`. A notice
  // stands without a sender, whatever the content type.
  const notice = AgoraAboutUtils.unSupportMessage(model) || gameNotice(model)
  if (notice) return { sender: '', text: notice }
  const { assistant_action_type: action } = model
  if (action === GroupAssistantActionType.confirmed || action === GroupAssistantActionType.canceled)
    return nothing
  const text = textOf(model)
  return text === undefined ? nothing : { sender: senderOf(model), text: inPlainWords(text, model) }
}

function senderOf({ sender_npc, sender_user }: GroupChatMessageModel): string {
  // If there is an NPC, its name alone counts and the user's isn't tried. The word `null` sent as
  // a name is treated as no name, or the line would begin with `null:`.
  const name = sender_npc ? sender_npc.name : (sender_user?.usernick ?? sender_user?.username)
  return name && name !== 'null' ? `${name}:` : ''
}

function gameNotice({ notification_type, output_params }: GroupChatMessageModel): string | undefined {
  switch (notification_type) {
    case 'game_finished':
      return phrase.statement(S.current.game, S.current.ended)
    case 'game_start':
      return phrase.request(S.current.goStart, S.current.game)
    case 'game_version_low':
      return S.current.yourAppVersionIsOutdatedPleaseUpdateToPlayTheGame
    case 'game_aigc_generated_start':
      return S.current.generatingScenesForTheStory
    case 'game_aigc_generated':
      return output_params?.type === 'video' ? S.current.sceneVideoGenerated : S.current.sceneImageGenerated
    case 'set_profile':
      return S.current.createCharacter
  }
}

/**
 * A content type that isn't listed ends in undefined, which leaves the preview empty.
 */
function textOf(model: GroupChatMessageModel): string | undefined {
  switch (model.content_type) {
    case GroupChatMessageContentType.text:
      return chatText(model)
    case GroupChatMessageContentType.file:
      return fileText(model)
    case GroupChatMessageContentType.textAndFile:
    case GroupChatMessageContentType.richText:
    case GroupChatMessageContentType.welcomeToZorvi:
      return model.content
    case GroupChatMessageContentType.shareNews:
    case GroupChatMessageContentType.shareReport:
    case GroupChatMessageContentType.shareSlides:
      return model.rawContent ?? S.current.share
    case GroupChatMessageContentType.shareTemplate:
      return S.current.filters
  }
}

function chatText(model: GroupChatMessageModel): string {
  const { content, message_type: type, game_info } = model
  if (game_info && type === GroupChatMessageType.chat) return game_info.game?.game_name ?? ''
  // Only the assistant's messages are searched for a task object; the same JSON from a user is
  // treated as ordinary text.
  const isAnswer = type === GroupChatMessageType.assistantReply || model.isByAssistant
  const status = isAnswer ? taskStatus(model) : undefined
  // Compared with undefined because an empty title is a valid status too, and must not give way to
  // the raw JSON.
  if (status !== undefined) return status
  if (!model.isGenerateTemp) return content
  return type === GroupChatMessageType.retweet ? S.current.forward : S.current.filters
}

/** The assistant tells of changed tasks by an object in place of a text. */
function taskStatus({ content, payload }: GroupChatMessageModel): string | undefined {
  const status = objectIn(content)
  if (!status) return undefined
  const { update_task_items: updated = [], add_task_items: added = [] } = status
  if (!Array.isArray(updated) || !Array.isArray(added)) return undefined
  // Updated tasks come before added ones, and only the first is named: with nothing updated and
  // the added titles `Book` and `Pay`, the line is `Book`. An absent list counts as empty.
  const [item] = [...updated, ...added]
  if (item) return String(item.title ?? '')
  if (payload) return payload.title ?? ''
  return S.current
    .atPresentThereIsNoConsensusOnTheTasksToBeDoneFeelFreeToDiscussFurtherAndAskQuestionsIfYouHaveAny
}

/**
 * Content goes before attachments. If it holds an object, `vtype` decides, and a value other than
 * video or image gives undefined, hence no line. Without content only the first attachment counts,
 * by its kind or else by its file name, such as `plan.pdf`. With no attachment either, the text is
 * empty.
 */
function fileText({ content, attachments, message_type }: GroupChatMessageModel): string | undefined {
  if (message_type === GroupChatMessageType.retweet && content) return S.current.forward
  if (content) {
    const product = objectIn(content)
    if (!product) return content
    return product.vtype === 'video'
      ? S.current.video
      : product.vtype === 'image'
        ? S.current.image
        : undefined
  }
  const [file] = attachments ?? []
  if (!file) return ''
  const isFilm = file.attachment_type === AttachmentCode.video
  const kind = isFilm ? 'video' : getFileType(file, content)
  if (kind === 'image') return S.current.image
  if (kind === 'audio' || kind === 'video') return S.current.video
  return typeof file.file_name === 'string' && file.file_name ? file.file_name : 'Unknow'
}
