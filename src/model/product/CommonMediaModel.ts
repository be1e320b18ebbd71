import { coercedText, type Decoded, integer, recordOf, text, withDefault } from '../../core/json/Codec'

/** An image or video that belongs to other content, such as a news article. */
export const CommonMediaModel = recordOf({
  image_url: text,
  aigc_fallback_image_url: text,
  origin_url: text,
  title: text,
  width: coercedText,
  height: coercedText,
  video_url: withDefault('', text),
  thumbnail_url: text,
  duration: withDefault(0, integer),
  domain: text,
  theme_color: text,
})
export type CommonMediaModel = Decoded<typeof CommonMediaModel>
