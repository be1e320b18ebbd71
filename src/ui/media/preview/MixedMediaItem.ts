import type { VideoItem } from '../../../model/product/VideoItem'
import type { ImageItem } from '../../widgets/images/ImageItem'

/** A picture or film that the assistant has found, with where it was. */
export type MixedMediaItem =
  | { readonly type: 'image'; readonly image: ImageItem }
  | { readonly type: 'video'; readonly video: VideoItem }
