import { unsetInteger } from '../core/json/unsetInteger'

/** A news article. Nothing writes these rows yet. */
export class NewsItem {
  id = unsetInteger
  newsId = ''
  userId?: string
  categoryId = unsetInteger
  data?: string
  publishedAt = unsetInteger

  constructor(values: Partial<NewsItem> = {}) {
    Object.assign(this, values)
  }
}
