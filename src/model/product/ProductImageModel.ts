import { type Decoded, recordOf, text } from '../../core/json/Codec'

/** An image or video created by the assistant, to be downloaded. */
export const ProductImageModel = recordOf({ url: text, id: text, title: text })
export type ProductImageModel = Decoded<typeof ProductImageModel>
