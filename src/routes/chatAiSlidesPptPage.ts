import { page } from '../core/navigator/page'
import type { GroupCreateMessageModel } from '../model/product/GroupCreateMessageModel'

/** A slide deck. It is known by its `conversation_id`; `link_url` is what is shared of it. */
export const chatAiSlidesPptPage = page<
  Pick<GroupCreateMessageModel, 'conversation_id' | 'link_url' | 'title' | 'cover'>
>(
  '/ChatAiSlidesPptPage',
  async () => (await import('../results/slides/ChatAiSlidesPptPage')).ChatAiSlidesPptPage,
)
