/*
 * Tells which kind of preview a quoted file gets, and its address where a picture or film can be
 * shown.
 */
import { GroupAssistantActionType } from '../../../model/message/GroupAssistantActionType'
import { getFileType } from '../../../model/message/GroupChatAttachmentsModel'
import type { GroupChatMessageModel } from '../../../model/message/GroupChatMessageModel'
import { productIn } from '../../../model/product/GroupCreateMessageModel'
import { SearchType } from '../../../model/product/SearchType'

export interface QuoteFilePreviewInfo {
  type: 'image' | 'video' | 'ppt' | 'report' | 'unknown'
  url?: string | undefined
}

/** What the file of a quoted message is: something that the assistant has made, else the first attachment. */
export function selfFilePreview({
  assistant_action_type: action,
  attachments = [],
  rawContent = '',
}: GroupChatMessageModel): QuoteFilePreviewInfo {
  // For other actions `product` stays undefined, so none of the three checks on `mode` matches and
  // the attachment decides.
  const product = action === GroupAssistantActionType.generateThingEnd ? productIn(rawContent) : undefined
  const { mode, vtype, link_url: url } = product ?? {}
  // A design of another `vtype` isn't final here: it falls through to the attachment.
  if (mode === SearchType.aiDesign && (vtype === 'image' || vtype === 'video')) return { type: vtype, url }
  if (mode === SearchType.aiSlides) return { type: 'ppt' }
  if (mode === SearchType.research) return { type: 'report' }

  const [first] = attachments
  const type = first && getFileType(first, rawContent)
  // Without attachments `type` is undefined, which also ends as `unknown`. So does a document,
  // even if it has an address.
  return type === 'image' || type === 'video' ? { type, url: first?.attachment_url } : { type: 'unknown' }
}
