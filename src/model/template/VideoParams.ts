/*
 * Converts a template's video settings from JSON and back by adding a mode and an optional sound
 * to the image settings, which `ImageParams` handles from the same flat JSON object.
 */
import { JsonFields } from '../../core/json/JsonFields'
import { withNulls } from '../../core/json/withNulls'
import { Audio } from './Audio'
import { ImageParams } from './ImageParams'

/** How a template makes its video. */
export interface VideoParams extends ImageParams {
  mode?: string
  audio?: Audio
}

export const VideoParams = {
  fromJson(json: unknown): VideoParams {
    const fields = new JsonFields(json)
    const audio = fields.object('audio')
    // The image settings are spread last, so they would win over `mode` or `audio` if they ever
    // had a key of that name.
    return {
      mode: fields.text('mode'),
      audio: audio && Audio.fromJson(audio),
      ...ImageParams.fromJson(json),
    }
  },

  /** An absent audio is left out. */
  toJson(params: VideoParams) {
    // Spreading an undefined audio adds no key at all.
    return {
      ...withNulls({ mode: params.mode }),
      ...(params.audio && { audio: Audio.toJson(params.audio) }),
      ...ImageParams.toJson(params),
    }
  },
}
