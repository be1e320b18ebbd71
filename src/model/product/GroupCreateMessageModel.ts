import {
  type Codec,
  type Decoded,
  integer,
  number,
  parseJsonObject,
  recordOf,
  text,
} from '../../core/json/Codec'

const dimensionsRecord = recordOf({
  width: number,
  height: number,
  duration: number,
  ratio: text,
  /** Poster image of a video. */
  first_frame: text,
  cover: text,
})
export type Dimensions = Decoded<typeof dimensionsRecord>

/** Arrives as a JSON string. */
const Dimensions: Codec<Dimensions> = {
  read: (value) => dimensionsRecord.read(parseJsonObject(text.read(value))),
}

/** A result created by the assistant. Its message contains this object as JSON text. */
export const GroupCreateMessageModel = recordOf({
  conversation_id: text,
  /** One of `SearchType`. */
  mode: integer,
  link_content: text,
  link_url: text,
  /** "image", "video", "audio" or "file" */
  vtype: text,
  title: text,
  dimensions: Dimensions,
  cover: text,
})
export type GroupCreateMessageModel = Decoded<typeof GroupCreateMessageModel>

/** Parses the text of a message that describes a result. Undefined for all other texts. */
export const parseProduct = (content: string | undefined): GroupCreateMessageModel | undefined =>
  GroupCreateMessageModel.read(parseJsonObject(content))
