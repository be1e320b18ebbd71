/*
 * Carries media details between back-end JSON with snake_case keys and an object with camelCase
 * fields. Reading goes through a field reader that checks types, then through the constructor;
 * writing lists the same keys again. A new field therefore has to be added in three places: the
 * declaration, `fromJson` and `toJson`.
 */
import { JsonFields } from '../../core/json/JsonFields'

/** A picture or film that belongs to something from the back end, such as a piece of news. */
export class CommonMediaModel {
  imageUrl?: string | undefined
  aigcFallbackImageUrl?: string | undefined
  originUrl?: string | undefined
  title?: string | undefined
  /** Numbers as text, as the next one. */
  width?: string | undefined
  height?: string | undefined
  videoUrl = ''
  thumbnailUrl?: string | undefined
  duration = 0
  domain?: string | undefined
  themeColor?: string | undefined

  constructor(values: Partial<CommonMediaModel> = {}) {
    // Copies explicit `undefined` values too, and these replace the defaults above. This is why
    // `fromJson` falls back to an empty string and zero itself.
    Object.assign(this, values)
  }

  static fromJson(json: unknown): CommonMediaModel {
    // A title of 5 throws an error that names the field, whereas a width of 1024 becomes "1024".
    const fields = new JsonFields(json)
    return new CommonMediaModel({
      imageUrl: fields.text('image_url'),
      aigcFallbackImageUrl: fields.text('aigc_fallback_image_url'),
      originUrl: fields.text('origin_url'),
      title: fields.text('title'),
      width: fields.anyAsText('width'),
      height: fields.anyAsText('height'),
      videoUrl: fields.text('video_url') ?? '',
      thumbnailUrl: fields.text('thumbnail_url'),
      duration: fields.integer('duration') ?? 0,
      domain: fields.text('domain'),
      themeColor: fields.text('theme_color'),
    })
  }

  toJson(): Record<string, unknown> {
    // Absent values are written as null, because `JSON.stringify` would leave out keys that are
    // undefined.
    return {
      image_url: this.imageUrl ?? null,
      aigc_fallback_image_url: this.aigcFallbackImageUrl ?? null,
      origin_url: this.originUrl ?? null,
      title: this.title ?? null,
      width: this.width ?? null,
      height: this.height ?? null,
      video_url: this.videoUrl,
      thumbnail_url: this.thumbnailUrl ?? null,
      duration: this.duration,
      domain: this.domain ?? null,
      theme_color: this.themeColor ?? null,
    }
  }
}
