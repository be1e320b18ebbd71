/*
 * Decides how a message is to be shown and collects what that view needs. `readBody` checks the
 * action, the message type and the content type in a fixed order, and returns either a shared
 * plain body or one built by a helper for products, shared cards, news, templates or files.
 * Reports and slides pass through `document`, whether the assistant has just made them or somebody
 * has shared them. The helpers only read the message, and they fill most gaps with empty texts so
 * that views needn't check for them.
 */
import { type GroupCreateMessageModel, productIn } from '../product/GroupCreateMessageModel'
import { SearchType } from '../product/SearchType'
import { GroupAssistantActionType } from './GroupAssistantActionType'
import { type GroupChatAttachmentsModel, getFileType } from './GroupChatAttachmentsModel'
import { GroupChatMessageContentType } from './GroupChatMessageContentType'
import type { GroupChatMessageModel } from './GroupChatMessageModel'
import { GroupChatMessageType } from './GroupChatMessageType'
import { isKnownMessage } from './isKnownMessage'
import type { DocumentBody, FilesBody, MadeBody, MessageBody, PlainBody } from './MessageBody'
import { templateMedia } from './templateMedia'

const actions = GroupAssistantActionType
const contents = GroupChatMessageContentType
const types = GroupChatMessageType

/** Most messages are plain; these are theirs, so that reading one costs nothing. */
const plain = (kind: PlainBody['kind']): PlainBody => ({ kind })
/**
 * Many messages get the same object, so a body must not be changed by whoever receives it.
 */
const [text, voice, search, tasks] = [plain('text'), plain('voice'), plain('search'), plain('tasks')]
const [notice, game, scene] = [plain('notice'), plain('game'), plain('scene')]
const [beginning, decision, unknown] = [plain('beginning'), plain('decision'), plain('unknown')]

/** The first rule that applies decides. */
export function readBody(message: GroupChatMessageModel): MessageBody {
  const { assistant_action_type: action, content_type: content, message_type: type } = message
  // Comes before the check for unknown messages, so a decision is recognized whatever the message
  // type is.
  if (action === actions.confirmed || action === actions.canceled) return decision
  // A quote doesn't say to whom it was.
  if (type !== undefined && !isKnownMessage(message)) return unknown
  if (action === actions.templateEnd) return template(message)
  if (action === actions.generateThingStart || action === actions.templateStart) return beginning
  // From here on the message type counts. A system message stays a notice even if its content type
  // would suggest a file.
  if (type === types.system) return notice
  // A game card without its game data isn't shown as a game; the rules below decide on it.
  if (type === types.game_card && message.game_info) return game
  if (type === types.scene_transfer) return scene
  if (message.inputType === 1) return voice
  // A finished result without a readable product isn't an error: the content type decides then, as
  // for other messages.
  const made = action === actions.generateThingEnd ? product(message) : undefined
  if (made) return made
  // There is no default on purpose of the flow: other content types, and a missing one, go on to
  // the action below.
  switch (content) {
    case contents.file:
    case contents.textAndFile:
    case contents.richText:
      return files(message)
    case contents.shareNews:
      return news(message)
    case contents.shareReport:
      return shared('report', message)
    case contents.shareSlides:
      return shared('slides', message)
    case contents.shareTemplate:
      return template(message)
  }
  if (action === actions.search) return search
  // Task lists count only from the assistant. The same action in somebody else's message is read
  // as text.
  const isOfTasks = action === actions.pendingTasks || action === actions.viewPendingTasks
  return isOfTasks && message.isByAssistant ? tasks : text
}

/** Undefined when its text holds none: it is shown like any other text then. */
function product(message: GroupChatMessageModel): MadeBody | DocumentBody | undefined {
  const { content_type: content = 0, payload } = message
  // Relies on the numeric order of the content types: a new one counts as a possible product if
  // its number lies between these two.
  if (content < contents.file || content > contents.shareTemplate) return undefined
  const made = productIn(message.rawContent)
  if (!made) return undefined
  const { mode, vtype, link_url: url = '', dimensions: size } = made
  // `||` rather than `??`, so an empty title also gives way to the payload's.
  const title = made.title || payload?.title || ''
  // The file type goes before the mode: a video made in the design mode is a film, not a photo.
  if (vtype === 'video') return { kind: 'film', url, still: size?.first_frame ?? '', title, size }
  // A photo serves as its own preview, whereas a film needs its first frame and has '' without
  // one.
  if (vtype === 'image' || mode === SearchType.aiDesign)
    return { kind: 'photo', url, still: url, title, size }
  return document(mode === SearchType.aiSlides ? 'slides' : 'report', { ...made, title }, message)
}

/** A card that somebody has made of a report or slides. */
function shared(kind: DocumentBody['kind'], message: GroupChatMessageModel): DocumentBody {
  // The card's title is the message's text. Its link and id come from the payload and are empty if
  // it has none.
  const { content: title, payload } = message
  const { shareUniqueId: conversation_id = '', shareUrl: link_url = '' } = payload ?? {}
  return { ...document(kind, { conversation_id, link_url, title }, message), isShared: true }
}

function document(
  kind: DocumentBody['kind'],
  product: GroupCreateMessageModel,
  { attachments = [], payload }: GroupChatMessageModel,
): DocumentBody {
  const { title = '', link_url: link } = product
  // What the assistant has made is among the attachments itself, and is no picture.
  const attached = attachments.filter(({ attachment_url: url }) => url !== link)[0]?.attachment_url
  const pictures = (payload?.imgs_url ?? []).map(({ url }) => url)
  // Ordered by preference: the product's own cover, the first other attachment, then the payload's
  // pictures. Empty and missing addresses vanish because `flatMap` flattens the `[]` put in their
  // place. With no cover, 'a' attached and the pictures '' and 'b', the covers are ['a', 'b'].
  const covers = [product.cover, attached, ...pictures].flatMap((url) => url || [])
  // The product is copied with the best cover, 'a' in that example, or undefined if there are no
  // covers at all.
  return { kind, title, product: { ...product, cover: covers[0] }, covers }
}

function news({ attachments, content: title, payload }: GroupChatMessageModel): MessageBody {
  // Only the first attachment counts as the picture of the news.
  const [cover] = attachments ?? []
  // The drawn picture is preferred unless it is missing, empty or the text 'null'. If it is
  // 'null', the attachment's own address is used. Without an attachment `picture` is undefined.
  const { attachment_aigc_url: drawn, attachment_url: url = '' } = cover ?? {}
  return {
    kind: 'news',
    id: payload?.shareUniqueId ?? '',
    title,
    summary: payload?.shareSumary ?? '',
    picture: cover && (drawn && drawn !== 'null' ? drawn : url),
  }
}

function template(message: GroupChatMessageModel): MessageBody {
  const { template_name, template_dict } = message.payload ?? {}
  // The explicit name goes before the one in the template's data. `??` lets an empty
  // `template_name` stand.
  return { kind: 'template', name: template_name ?? template_dict?.name ?? '', media: templateMedia(message) }
}

function files({ attachments = [], rawContent = '' }: GroupChatMessageModel): FilesBody {
  const body: Record<'photos' | 'films' | 'sounds' | 'others', GroupChatAttachmentsModel[]> = {
    photos: [],
    films: [],
    sounds: [],
    others: [],
  }
  // Refers to the same lists as `body`, so pushing through it fills the body. Files and unknown
  // types share one list.
  const places = {
    image: body.photos,
    video: body.films,
    audio: body.sounds,
    file: body.others,
    unknown: body.others,
  }
  // Each list keeps the order of the message, but the order between different kinds is lost.
  for (const attachment of attachments) places[getFileType(attachment, rawContent)].push(attachment)
  return { kind: 'files', ...body }
}
