import {
  type Codec,
  type Decoded,
  flag,
  integer,
  listOf,
  named,
  omitWhenMissing,
  recordOf,
  text,
  withDefault,
} from '../../core/json/Codec'

/** An image that the user has to provide, or that comes with the template. */
const References = recordOf({
  uri: text,
  type: text,
  customType: named('custom_type', text),
  objectDetection: named('object_detection', text),
  thumbnailUri: named('thumbnail_uri', text),
  required: withDefault('True', text as Codec<'True' | 'False' | (string & {})>),
})
export type References = Decoded<typeof References>

const Prompt = recordOf({ content: text, isEditable: named('is_editable', flag) })
const Audio = recordOf({ type: text, config: recordOf({ uri: text }) })

const commonParams = {
  imageMode: named('image_mode', text),
  references: omitWhenMissing(listOf(References)),
  imageCount: named('image_count', integer),
  defaultDisplay: named('default_display', flag),
}
const imageFields = { model: text, prompt: omitWhenMissing(Prompt), ...commonParams }

/** Settings for templates that generate an image. */
export const ImageParams = recordOf(imageFields)

/** Settings for templates that generate a video. */
export const VideoParams = recordOf({ mode: text, audio: omitWhenMissing(Audio), ...imageFields })

/** Settings for templates that animate an image. */
export const AnimateVideoParams = recordOf({ model: withDefault('', text), ...commonParams })

export const ExtraParams = recordOf({
  imageReadInImageGeneration: named('image_read_in_image_generation', flag),
  imageReadInVideoGeneration: named('image_read_in_video_generation', flag),
  /** Numeric string. */
  seed: text,
})

/** An available output size and its price. */
export const Resolution = recordOf({ type: text, level: integer, credits: integer })
