import { ApiProvider } from '../core/ApiProvider'
import { locator } from '../core/ServiceLocator'

/** Tells the back end that somebody wants to read an article. */
export async function openNewsDetail(newsId: string): Promise<void> {
  await locator.find(ApiProvider).get('/api/v1/news/detail', { query: { news_id: newsId } })
}
