import { ask } from '../../core/api/ask'
import { getNewsDetail } from '../../model/product/productEndpoints'

/** Tells the back end that the user has opened an article. */
export async function toNewsDetail(newsId: string): Promise<void> {
  await ask(getNewsDetail, { news_id: newsId })
}
