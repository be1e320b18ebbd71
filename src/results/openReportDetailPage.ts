import type { GroupCreateMessageModel } from '../model/product/GroupCreateMessageModel'
import { openWebPage } from '../ui/media/web/openWebPage'

/** Opens a research report. Call it from a tap. */
export function openReportDetailPage({ link_url: url = '', title }: GroupCreateMessageModel): void {
  openWebPage({ url, title })
}
