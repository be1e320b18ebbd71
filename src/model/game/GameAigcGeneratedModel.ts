import { anything, type Decoded, flag, integer, readOnly, real, recordOf, text } from '../../core/json/Codec'

/** A picture or film that was made for the story of a game. */
export const GameAigcGeneratedModel = recordOf({
  uri: text,
  thumbnail_uri: text,
  duration: real,
  fps: integer,
  resolution: text,
  width: integer,
  height: integer,
  /** "image", "video", or "first_frame_image" while the film is still being made. */
  type: text,
  ratio: text,
  cover: text,
  first_frame: text,
  mode: text,
  task_id: text,
  request_id: text,
  video_status: flag,
  size: readOnly(anything),
})
export type GameAigcGeneratedModel = Decoded<typeof GameAigcGeneratedModel>
