import {
  type Codec,
  type Decoded,
  integer,
  parseJsonObject,
  real,
  recordOf,
  text,
} from '../../core/json/Codec'

const dimensionsRecord = recordOf({
  width: real,
  height: real,
  duration: real,
  ratio: text,
  /** The poster of a film. */
  first_frame: text,
  cover: text,
})
export type Dimensions = Decoded<typeof dimensionsRecord>

/** Arrives as a JSON text. */
const Dimensions: Codec<Dimensions> = {
  read: (value) => dimensionsRecord.read(parseJsonObject(text.read(value))),
}

/** What the assistant has made: the object that the text of such a message holds. */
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

/** Undefined for a message that holds no product. */
export const parseProduct = (content: string | undefined): GroupCreateMessageModel | undefined =>
  GroupCreateMessageModel.read(parseJsonObject(content))
