import type { GroupCreateMessageModel } from '../model/product/GroupCreateMessageModel'
import { openWebPage } from '../ui/media/web/openWebPage'

/** Opens a slide deck. Call it from a tap. */
export function openChatAiSlidesPptPage({ link_url: url = '', title }: GroupCreateMessageModel): void {
  openWebPage({ url, title })
}
