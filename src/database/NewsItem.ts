import { unset } from '../core/json/unset'

/** A piece of news. Nothing writes these rows yet. */
export class NewsItem {
  id = unset
  newsId = ''
  userId?: string
  categoryId = unset
  data?: string
  publishedAt = unset

  constructor(values: Partial<NewsItem> = {}) {
    Object.assign(this, values)
  }
}
