import { type Decoded, recordOf, text } from '../../core/json/Codec'

/** A picture or film that the assistant has made, on its way to a download. */
export const ProductImageModel = recordOf({ url: text, id: text, title: text })
export type ProductImageModel = Decoded<typeof ProductImageModel>
