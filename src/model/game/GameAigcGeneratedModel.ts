import {
  anything,
  type Decoded,
  flag,
  integer,
  number,
  readOnly,
  recordOf,
  text,
} from '../../core/json/Codec'

/** An image or video that was generated for a game's story. */
export const GameAigcGeneratedModel = recordOf({
  uri: text,
  thumbnail_uri: text,
  duration: number,
  fps: integer,
  resolution: text,
  width: integer,
  height: integer,
  /** "image", "video", or "first_frame_image" while the video is still being generated. */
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
