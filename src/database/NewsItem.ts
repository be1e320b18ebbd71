import { missingInteger } from '../core/json/missingInteger'

/** A news article. Nothing writes these rows yet. */
export class NewsItem {
  id = missingInteger
  newsId = ''
  userId?: string
  categoryId = missingInteger
  data?: string
  publishedAt = missingInteger

  constructor(values: Partial<NewsItem> = {}) {
    Object.assign(this, values)
  }
}
