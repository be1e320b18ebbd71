import { observer } from 'mobx-react-lite'
import { inAppLogUtil } from '../../../core/inAppLogUtil'
import { GroupChatMessageContentType } from '../../../model/message/GroupChatMessageContentType'
import { openChatAiSlidesPptPage } from '../../../results/openChatAiSlidesPptPage'
import { openNewsDetail } from '../../../results/openNewsDetail'
import { openReportDetailPage } from '../../../results/openReportDetailPage'
import { DocumentCard } from '../document/DocumentCard'
import type { BodyProps } from '../frame/BodyProps'
import { WithReactions } from '../reactions/WithReactions'
import { NewsCard } from './NewsCard'

/** News, a report or slides that somebody shares. */
export const GroupChatShareItem = observer(function GroupChatShareItem({ message }: BodyProps) {
  const { content_type: type, content, attachments, payload } = message
  const { shareUniqueId: id = '', shareUrl: link = '', imgs_url: images = [] } = payload ?? {}
  const isSlides = type === GroupChatMessageContentType.shareSlides
  const cover = attachments?.[0]?.attachment_url
  const open = () => {
    inAppLogUtil.logInfo(`Opens what was shared: ${type} ${id} ${link}`)
    if (type === GroupChatMessageContentType.shareNews) return void openNewsDetail(id)
    const shared = { conversation_id: id, link_url: link, title: content, cover }
    if (isSlides) openChatAiSlidesPptPage(shared)
    else openReportDetailPage(shared)
  }
  return (
    <WithReactions message={message}>
      {type === GroupChatMessageContentType.shareNews ? (
        <NewsCard message={message} onTap={open} />
      ) : (
        <DocumentCard
          message={message}
          isSlides={isSlides}
          covers={[cover, ...images.map(({ url }) => url)]}
          title={content}
          onTap={open}
        />
      )}
    </WithReactions>
  )
})
