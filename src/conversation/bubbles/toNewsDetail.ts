import { ask } from '../../core/api/ask'
import { getNewsDetail } from '../../model/product/productCalls'

/** Tells the back end that somebody wants to read an article. */
export async function toNewsDetail(newsId: string): Promise<void> {
  await ask(getNewsDetail, { news_id: newsId })
}
