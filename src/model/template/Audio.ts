/*
 * Converts the sound settings of a video from JSON and back, including the nested config.
 */
import { JsonFields } from '../../core/json/JsonFields'
import { withNulls } from '../../core/json/withNulls'

export interface Config {
  uri?: string
}

/** The sound of a template's video. */
export interface Audio {
  type?: string
  config?: Config
}

export const Audio = {
  fromJson(json: unknown): Audio {
    const fields = new JsonFields(json)
    const config = fields.object('config')
    // Without a config object, `config` itself stays undefined, so callers can tell "no config"
    // from a config that lacks its `uri`.
    return { type: fields.text('type'), config: config && { uri: new JsonFields(config).text('uri') } }
  },

  toJson({ type, config }: Audio) {
    return withNulls({ type, config: config && withNulls({ uri: config.uri }) })
  },
}
