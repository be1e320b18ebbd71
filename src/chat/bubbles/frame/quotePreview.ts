/*
 * Turns a quoted message into a short text and, where there is one, a thumbnail. The assistant's
 * action is looked at first, then the content type; files go on to `fileThumbnail`, which weighs
 * the product against the attachments. Nothing is fetched or drawn here: the result holds only a
 * kind and perhaps an address.
 */
import { formatParentContent } from '../../../model/message/formatParentContent'
import { GroupAssistantActionType } from '../../../model/message/GroupAssistantActionType'
import { AttachmentCode } from '../../../model/message/GroupChatAttachmentsModel'
import { GroupChatMessageContentType } from '../../../model/message/GroupChatMessageContentType'
import type { GroupChatMessageModel } from '../../../model/message/GroupChatMessageModel'
import { inPlainWords } from '../../../model/message/inPlainWords'
import { productIn } from '../../../model/product/GroupCreateMessageModel'
import { SearchType } from '../../../model/product/SearchType'

export interface QuotePreview {
  text: string
  /** Beside the text: a still of a picture or film, by its address, or the sign of a kind of file. */
  thumbnail?: Thumbnail | undefined
}

export interface Thumbnail {
  kind: 'image' | 'video' | 'news' | 'slides' | 'report' | 'unknown'
  url?: string
}

const contents = GroupChatMessageContentType

/** A quoted message on two lines. Undefined for one that has nothing to show. */
export function quotePreview(quoted: GroupChatMessageModel): QuotePreview | undefined {
  const { sender_user, content_type: type, assistant_action_type: action, attachments, payload } = quoted
  // The username is used only when the nickname is null or undefined. With neither, the text
  // starts with the colon.
  const said = (text = '') => `${sender_user?.usernick ?? sender_user?.username ?? ''}:${text}`
  const readable = () => said(inPlainWords(formatParentContent(quoted.content), quoted))

  // This comes before the content type, so such a message shows what was generated whatever type
  // it has.
  if (action === GroupAssistantActionType.templateEnd) {
    const { generated_videos: videos, generated_images: images } = payload?.output_params ?? {}
    // One video is enough to win over the images, and only the first of either is used. A missing
    // address becomes an empty string, so a thumbnail is returned in either case.
    const thumbnail: Thumbnail = videos?.length
      ? { kind: 'video', url: videos[0]?.result?.uri ?? '' }
      : { kind: 'image', url: images?.[0]?.result?.thumbnail_uri ?? '' }
    return { text: said(payload?.template_dict?.name), thumbnail }
  }
  switch (type) {
    case contents.file:
      return {
        text: said(payload?.title ?? productIn(quoted.rawContent)?.title),
        thumbnail: fileThumbnail(quoted),
      }
    case contents.textAndFile:
    case contents.richText: {
      // Only the first attachment counts. Without an address the thumbnail is left out altogether,
      // unlike for news, which keeps its kind with an empty address.
      const url = attachments?.[0]?.attachment_url
      return {
        text: readable(),
        thumbnail: url ? { kind: 'image', url } : undefined,
      }
    }
    case contents.shareNews:
      return {
        text: quoted.content,
        thumbnail: { kind: 'news', url: attachments?.[0]?.attachment_url ?? '' },
      }
    case contents.shareReport:
      return { text: quoted.content, thumbnail: { kind: 'report' } }
    case contents.shareSlides:
      return { text: quoted.content, thumbnail: { kind: 'slides' } }
    case contents.shareTemplate:
      return undefined
    default:
      return { text: readable() }
  }
}

function fileThumbnail({ assistant_action_type, attachments, rawContent }: GroupChatMessageModel): Thumbnail {
  const { mode, vtype, link_url: made = '' } = productIn(rawContent) ?? {}
  // For this action the product's mode decides before any attachment is looked at. A mode that is
  // not named here falls through to the attachments.
  if (assistant_action_type === GroupAssistantActionType.generateThingEnd) {
    if (mode === SearchType.aiDesign) return { kind: vtype === 'video' ? 'video' : 'image', url: made }
    if (mode === SearchType.aiSlides) return { kind: 'slides' }
    if (mode === SearchType.research) return { kind: 'report' }
  }
  const [first] = attachments ?? []
  if (!first) return { kind: 'unknown' }
  const url = first.attachment_url ?? ''
  if (first.attachment_type === AttachmentCode.image) return { kind: 'image', url }
  // An attachment that is not an image by its own type can still be shown by the product's
  // `vtype`: 'video' gives a video thumbnail with the attachment's address, while a missing
  // `vtype` gives 'unknown' without one.
  return vtype === 'image' || vtype === 'video' ? { kind: vtype, url } : { kind: 'unknown' }
}
