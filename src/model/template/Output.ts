import { type Codec, type Decoded, integer, listOf, named, recordOf, text } from '../../core/json/Codec'

/** One sample of a template's output: an image or a video, with its renditions. */
const Data = recordOf({
  fps: integer,
  uri: text,
  mode: text,
  type: text as Codec<'image' | 'video' | (string & {})>,
  cover: text,
  width: integer,
  height: integer,
  duration: integer,
  resolution: text,
  /** The preview of an image. */
  thumbnailUri: named('thumbnail_uri', text),
  /** The poster of a video. */
  firstFrame: named('first_frame', text),
  subtitle: text,
  webmFPS: named('webm_fps', integer),
  webmUri: named('webm_uri', text),
  webmDuration: named('webm_duration', integer),
  ratio: text,
  webpFPS: named('webp_fps', integer),
  webpUri: named('webp_uri', text),
  webpDuration: named('webp_duration', integer),
})
export type Data = Decoded<typeof Data>

/** Sample results of a template. */
export const Output = recordOf({ data: listOf(Data) })
export type Output = Decoded<typeof Output>
