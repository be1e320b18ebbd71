import { anyAsText, type Decoded, recordOf } from '../../core/json/Codec'

/** A page of the web on which an answer rests. */
export const SearchUrlsModel = recordOf({
  type: anyAsText,
  title: anyAsText,
  content: anyAsText,
  url: anyAsText,
})
export type SearchUrlsModel = Decoded<typeof SearchUrlsModel> & { iconUrl?: string }
