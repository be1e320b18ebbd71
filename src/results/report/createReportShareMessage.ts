/*
 * Builds the share message for a report from its card's message and product. Link and id come from
 * the payload if it has them, otherwise from the product, and finally fall back to an empty
 * string.
 */
import { GroupChatMessageContentType } from '../../model/message/GroupChatMessageContentType'
import { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { GroupChatMessageType } from '../../model/message/GroupChatMessageType'
import type { ReportProps } from '../../routes/pages'

/** Creates a message whose card opens the report. */
export function createReportShareMessage(
  { payload }: ReportProps['message'],
  product: ReportProps['product'],
) {
  // An empty cover counts as none, so the message then has no attachments.
  const { cover, title, link_url: link = '', conversation_id: id = '' } = product
  return new GroupChatMessageModel({
    message_type: GroupChatMessageType.share,
    content_type: GroupChatMessageContentType.shareReport,
    content: title,
    attachments: cover ? [{ attachment_url: cover, attachment_type: 1 }] : undefined,
    payload: {
      shareUrl: payload?.shareUrl ?? link,
      shareUniqueId: payload?.shareUniqueId ?? id,
      imgs_url: payload?.imgs_url,
    },
  })
}
