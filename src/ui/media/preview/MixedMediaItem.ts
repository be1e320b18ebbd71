import type { VideoItem } from '../../../model/product/VideoItem'
import type { ImageItem } from '../../widgets/images/ImageItem'

/** An image or video that the assistant has found on the web, with its source. */
export type MixedMediaItem =
  | { readonly type: 'image'; readonly image: ImageItem }
  | { readonly type: 'video'; readonly video: VideoItem }
