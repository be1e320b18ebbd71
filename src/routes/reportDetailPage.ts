import { page } from '../core/navigator/page'
import type { GroupChatMessageModel } from '../model/message/GroupChatMessageModel'
import type { GroupCreateMessageModel } from '../model/product/GroupCreateMessageModel'

export interface ReportProps {
  /** The card it was opened from, if it was one. */
  message: Pick<GroupChatMessageModel, 'payload'>
  /** What the card knows already; shown until the report is here. */
  product: GroupCreateMessageModel
}

/** A research report, to be read. */
export const reportDetailPage = page<ReportProps>(
  '/ReportDetailPage',
  async () => (await import('../results/report/ReportDetailPage')).ReportDetailPage,
)
