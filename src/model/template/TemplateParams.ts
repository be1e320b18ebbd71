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

/** One picture that a template asks for, or brings along. */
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

/** How a template makes its image. */
export const ImageParams = recordOf(imageFields)

/** How a template makes its video. */
export const VideoParams = recordOf({ mode: text, audio: omitWhenMissing(Audio), ...imageFields })

/** How a template brings a picture to life. */
export const AnimateVideoParams = recordOf({ model: withDefault('', text), ...commonParams })

export const ExtraParams = recordOf({
  imageReadInImageGeneration: named('image_read_in_image_generation', flag),
  imageReadInVideoGeneration: named('image_read_in_video_generation', flag),
  /** A number, kept as text. */
  seed: text,
})

/** A size of the output to choose from, and its price. */
export const Resolution = recordOf({ type: text, level: integer, credits: integer })
