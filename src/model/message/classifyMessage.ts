/*
 * Turns a message's action, message type, content type and input type into one body. Kinds without
 * content of their own return a shared constant, and the others go to a builder that reads the
 * attachments, the payload or the JSON in the raw text. The order of the rules matters, because a
 * message can match several: the action and message type are tested before the content type, which
 * decides only if no earlier rule did. Generated and shared documents meet in `documentBody`, so
 * both get their cover the same way.
 */
import { type GroupCreateMessageModel, parseProduct } from '../product/GroupCreateMessageModel'
import { SearchType } from '../product/SearchType'
import { GroupAssistantActionType } from './GroupAssistantActionType'
import { type GroupChatAttachmentsModel, getFileType } from './GroupChatAttachmentsModel'
import { callSpeechInputType, GroupChatMessageContentType } from './GroupChatMessageContentType'
import type { GroupChatMessageModel } from './GroupChatMessageModel'
import { GroupChatMessageType } from './GroupChatMessageType'
import { isSupportedMessage } from './isSupportedMessage'
import type { DocumentBody, FilesBody, GeneratedMediaBody, MessageBody, PlainBody } from './MessageBody'
import { templateMedia } from './templateMedia'

const actionTypes = GroupAssistantActionType
const contentTypes = GroupChatMessageContentType
const messageTypes = GroupChatMessageType

/** Shared objects, because most messages are plain and `body` is read often. */
const plainBody = (kind: PlainBody['kind']): PlainBody => ({ kind })
const [text, voice, search, tasks] = [
  plainBody('text'),
  plainBody('voice'),
  plainBody('search'),
  plainBody('tasks'),
]
const [notice, game, sceneTransfer] = [plainBody('notice'), plainBody('game'), plainBody('sceneTransfer')]
const [taskStarted, taskConfirmation, unknown] = [
  plainBody('taskStarted'),
  plainBody('taskConfirmation'),
  plainBody('unknown'),
]

/** Determines the kind of a message, and the content that depends on it. The first matching rule wins. */
export function classifyMessage(message: GroupChatMessageModel): MessageBody {
  const { assistant_action_type: action, content_type: contentType, message_type: type } = message
  // Comes before the check for supported codes, so a confirmation keeps its kind even if its other
  // codes are unknown to this app.
  if (action === actionTypes.confirmed || action === actionTypes.canceled) return taskConfirmation
  // Quotes have no type.
  if (type !== undefined && !isSupportedMessage(message)) return unknown
  if (action === actionTypes.templateEnd) return templateBody(message)
  if (action === actionTypes.generateThingStart || action === actionTypes.templateStart) return taskStarted
  if (type === messageTypes.system) return notice
  // A game card without `game_info` has nothing to open, so it falls through to the rules below.
  if (type === messageTypes.game_card && message.game_info) return game
  if (type === messageTypes.scene_transfer) return sceneTransfer
  // Precedes the content type, so speech from a call is a transcript whatever its content type is.
  if (message.inputType === callSpeechInputType) return voice
  // Undefined if the text holds no product. The content type then decides: a finished result of
  // type `file` gets a files body from its attachments.
  const product = action === actionTypes.generateThingEnd ? productBody(message) : undefined
  if (product) return product
  switch (contentType) {
    case contentTypes.file:
    case contentTypes.textAndFile:
    case contentTypes.richText:
      return filesBody(message)
    case contentTypes.shareNews:
      return newsBody(message)
    case contentTypes.shareReport:
      return sharedDocumentBody('report', message)
    case contentTypes.shareSlides:
      return sharedDocumentBody('slides', message)
    case contentTypes.shareTemplate:
      return templateBody(message)
  }
  // Reached only if the content type has no case above. An answer to a search that has type
  // `shareNews` is therefore news.
  if (action === actionTypes.search) return search
  const listsTasks = action === actionTypes.pendingTasks || action === actionTypes.viewPendingTasks
  // The same action on a member's message gives plain text.
  return listsTasks && message.isByAssistant ? tasks : text
}

const contentTypesOfProducts: readonly number[] = [
  contentTypes.file,
  contentTypes.textAndFile,
  contentTypes.richText,
  contentTypes.shareNews,
  contentTypes.shareReport,
  contentTypes.shareSlides,
  contentTypes.shareTemplate,
]

/** A result created by the assistant. Undefined if the text doesn't describe one, and the message is shown as text. */
function productBody(message: GroupChatMessageModel): GeneratedMediaBody | DocumentBody | undefined {
  const { content_type: contentType = 0, payload } = message
  // Checked before parsing, so JSON in a message of another content type is never taken for a
  // product.
  if (!contentTypesOfProducts.includes(contentType)) return undefined
  const product = parseProduct(message.rawContent)
  if (!product) return undefined
  const { mode, vtype, link_url: url = '', dimensions: size } = product
  // `||` rather than `??`, so that an empty product title also gives way to the payload's.
  const title = product.title || payload?.title || ''
  // `vtype` takes precedence over `mode`: a video made in `aiDesign` mode is a video, not an
  // image.
  if (vtype === 'video') return { kind: 'video', url, coverUrl: size?.first_frame ?? '', title, size }
  if (vtype === 'image' || mode === SearchType.aiDesign)
    return { kind: 'image', url, coverUrl: url, title, size }
  // Whatever is neither video nor image ends up here, and any mode but `aiSlides` makes it a
  // report.
  return documentBody(mode === SearchType.aiSlides ? 'slides' : 'report', { ...product, title }, message)
}

/** A report or slides that a member shared as a card. */
function sharedDocumentBody(kind: DocumentBody['kind'], message: GroupChatMessageModel): DocumentBody {
  const { content: title, payload } = message
  // A card has no product JSON, so a minimal product is built from the payload. `documentBody`
  // also needs its `link_url` to tell the document from its cover.
  const { shareUniqueId: conversation_id = '', shareUrl: link_url = '' } = payload ?? {}
  return { ...documentBody(kind, { conversation_id, link_url, title }, message), isShared: true }
}

function documentBody(
  kind: DocumentBody['kind'],
  product: GroupCreateMessageModel,
  { attachments = [], payload }: GroupChatMessageModel,
): DocumentBody {
  const { title = '', link_url: link } = product
  // The attachments contain the document itself, which isn't an image.
  const attachedImage = attachments.filter(({ attachment_url: url }) => url !== link)[0]?.attachment_url
  const images = (payload?.imgs_url ?? []).map(({ url }) => url)
  // Drops missing and empty addresses but keeps the order. With `cover` '', an attached image 'p'
  // and a payload image 'q', the result is ['p', 'q'].
  const coverUrls = [product.cover, attachedImage, ...images].flatMap((url) => url || [])
  // The product is copied with the best candidate as its cover, 'p' in the example above, or
  // undefined if there are no candidates.
  return { kind, title, product: { ...product, cover: coverUrls[0] }, coverUrls }
}

function newsBody({ attachments, content: title, payload }: GroupChatMessageModel): MessageBody {
  // Without an attachment, `imageUrl` is undefined. With one that has no address at all, it is an
  // empty string.
  const [cover] = attachments ?? []
  const { attachment_aigc_url: generatedUrl, attachment_url: url = '' } = cover ?? {}
  // The address can be the text 'null', which is truthy and would otherwise be used as the image.
  const hasGeneratedCover = generatedUrl && generatedUrl !== 'null'
  return {
    kind: 'news',
    id: payload?.shareUniqueId ?? '',
    title,
    summary: payload?.shareSumary ?? '',
    imageUrl: cover && (hasGeneratedCover ? generatedUrl : url),
  }
}

function templateBody(message: GroupChatMessageModel): MessageBody {
  // The name in `template_dict` is used only if `template_name` is missing; an empty
  // `template_name` is kept.
  const { template_name, template_dict } = message.payload ?? {}
  return { kind: 'template', name: template_name ?? template_dict?.name ?? '', media: templateMedia(message) }
}

function filesBody({ attachments = [], rawContent = '' }: GroupChatMessageModel): FilesBody {
  const body: Record<'images' | 'videos' | 'audios' | 'otherFiles', GroupChatAttachmentsModel[]> = {
    images: [],
    videos: [],
    audios: [],
    otherFiles: [],
  }
  // The lists are the same arrays as in `body`, so pushing to them fills the body. Files of type
  // `file` and `unknown` share one array and keep their relative order.
  const listsByType = {
    image: body.images,
    video: body.videos,
    audio: body.audios,
    file: body.otherFiles,
    unknown: body.otherFiles,
  }
  for (const attachment of attachments) listsByType[getFileType(attachment, rawContent)].push(attachment)
  return { kind: 'files', ...body }
}
