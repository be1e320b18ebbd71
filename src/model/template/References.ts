/*
 * Converts a template's picture entry between JSON and an object, and fills in whether the picture
 * is required when the JSON doesn't say.
 */
import { JsonFields } from '../../core/json/JsonFields'
import { withNulls } from '../../core/json/withNulls'

/** One picture that a template asks for, or brings along. */
export interface References {
  uri?: string
  type?: string
  customType?: string
  objectDetection?: string
  thumbnailUri?: string
  /**
   * This is text, not a boolean: 'False' is truthy, so compare it with the string instead of
   * testing it directly.
   */
  required?: 'True' | 'False' | (string & {})
}

export const References = {
  fromJson(json: unknown): References {
    const fields = new JsonFields(json)
    // A missing `required` becomes 'True', and `toJson` then writes that out. An object built
    // without `fromJson` doesn't get this default.
    return {
      uri: fields.text('uri'),
      type: fields.text('type'),
      customType: fields.text('custom_type'),
      objectDetection: fields.text('object_detection'),
      thumbnailUri: fields.text('thumbnail_uri'),
      required: fields.text('required') ?? 'True',
    }
  },

  toJson(reference: References) {
    return withNulls({
      uri: reference.uri,
      type: reference.type,
      custom_type: reference.customType,
      object_detection: reference.objectDetection,
      thumbnail_uri: reference.thumbnailUri,
      required: reference.required,
    })
  },
}
