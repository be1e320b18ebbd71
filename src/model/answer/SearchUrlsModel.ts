import { coercedText, type Decoded, recordOf } from '../../core/json/Codec'

/** A page of the web on which an answer rests. */
export const SearchUrlsModel = recordOf({
  type: coercedText,
  title: coercedText,
  content: coercedText,
  url: coercedText,
})
export type SearchUrlsModel = Decoded<typeof SearchUrlsModel> & { iconUrl?: string }
