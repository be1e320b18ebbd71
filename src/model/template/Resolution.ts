import { JsonFields } from '../../core/json/JsonFields'
import { withNulls } from '../../core/json/withNulls'

/** A size of the output to choose from, and its price. */
export interface Resolution {
  type?: string
  level?: number
  credits?: number
}

export const Resolution = {
  fromJson(json: unknown): Resolution {
    const fields = new JsonFields(json)
    return { type: fields.text('type'), level: fields.integer('level'), credits: fields.integer('credits') }
  },

  toJson({ type, level, credits }: Resolution) {
    return withNulls({ type, level, credits })
  },
}
