import { coercedText, type Decoded, recordOf } from '../../core/json/Codec'

/** A web page used as a source for an answer. */
export const SearchUrlsModel = recordOf({
  type: coercedText,
  title: coercedText,
  content: coercedText,
  url: coercedText,
})
export type SearchUrlsModel = Decoded<typeof SearchUrlsModel> & { iconUrl?: string }
