/*
 * Converts a template's sample between JSON with snake_case keys and an object with camelCase
 * properties. The interface, the reader and the writer each spell out the same set of fields, so a
 * change to one has to be repeated in the other two.
 */
import { JsonFields } from '../../core/json/JsonFields'
import { withNulls } from '../../core/json/withNulls'

/** One sample of a template's output: an image or a video, with its renditions. */
export interface Data {
  /**
   * The `string & {}` part accepts types other than the two listed, while editors still suggest
   * those two. Code that branches on the type therefore needs a path for unknown values.
   */
  type?: 'image' | 'video' | (string & {})
  fps?: number
  uri?: string
  mode?: string
  cover?: string
  width?: number
  height?: number
  duration?: number
  resolution?: string
  /** The preview of an image. */
  thumbnailUri?: string
  /** The poster of a video. */
  firstFrame?: string
  subtitle?: string
  webmFPS?: number
  webmUri?: string
  webpFPS?: number
  webpUri?: string
  webpDuration?: number
  webmDuration?: number
  ratio?: string
}

export const Data = {
  fromJson(json: unknown): Data {
    const fields = new JsonFields(json)
    // Each property is read on its own from its JSON key: `webm_fps: 24` ends up as `webmFPS: 24`.
    // A key that isn't listed here is dropped.
    return {
      type: fields.text('type'),
      fps: fields.integer('fps'),
      uri: fields.text('uri'),
      mode: fields.text('mode'),
      cover: fields.text('cover'),
      width: fields.integer('width'),
      height: fields.integer('height'),
      duration: fields.integer('duration'),
      resolution: fields.text('resolution'),
      thumbnailUri: fields.text('thumbnail_uri'),
      firstFrame: fields.text('first_frame'),
      subtitle: fields.text('subtitle'),
      webmFPS: fields.integer('webm_fps'),
      webmUri: fields.text('webm_uri'),
      webpFPS: fields.integer('webp_fps'),
      webpUri: fields.text('webp_uri'),
      webpDuration: fields.integer('webp_duration'),
      webmDuration: fields.integer('webm_duration'),
      ratio: fields.text('ratio'),
    }
  },

  toJson(data: Data) {
    // The keys have to match those in `fromJson`, or a value is lost when a sample is written and
    // read again. Their order differs from the reader's, which has no effect on reading, because
    // values are looked up by key.
    return withNulls({
      fps: data.fps,
      uri: data.uri,
      mode: data.mode,
      type: data.type,
      cover: data.cover,
      width: data.width,
      height: data.height,
      duration: data.duration,
      resolution: data.resolution,
      thumbnail_uri: data.thumbnailUri,
      first_frame: data.firstFrame,
      subtitle: data.subtitle,
      webm_fps: data.webmFPS,
      webm_uri: data.webmUri,
      webm_duration: data.webmDuration,
      ratio: data.ratio,
      webp_fps: data.webpFPS,
      webp_uri: data.webpUri,
      webp_duration: data.webpDuration,
    })
  },
}
