/*
 * Converts a template's additional generation settings between snake_case JSON and camelCase
 * properties, field by field in both directions.
 */
import { JsonFields } from '../../core/json/JsonFields'
import { withNulls } from '../../core/json/withNulls'

export interface ExtraParams {
  /** A number, kept as text. */
  seed?: string
  imageReadInImageGeneration?: boolean
  imageReadInVideoGeneration?: boolean
}

export const ExtraParams = {
  fromJson(json: unknown): ExtraParams {
    const fields = new JsonFields(json)
    // The seed is read with `text`, unlike the two flags, and `toJson` passes it on as it is. Code
    // that calculates with it has to convert it first.
    return {
      seed: fields.text('seed'),
      imageReadInImageGeneration: fields.flag('image_read_in_image_generation'),
      imageReadInVideoGeneration: fields.flag('image_read_in_video_generation'),
    }
  },

  toJson(params: ExtraParams) {
    return withNulls({
      image_read_in_image_generation: params.imageReadInImageGeneration,
      image_read_in_video_generation: params.imageReadInVideoGeneration,
      seed: params.seed,
    })
  },
}
