import { JsonFields } from '../../core/json/JsonFields'
import { withNulls } from '../../core/json/withNulls'
import { Prompt } from './Prompt'
import { References } from './References'

/** How a template makes its image. */
export interface ImageParams {
  model?: string
  prompt?: Prompt
  imageMode?: string
  references?: References[]
  imageCount?: number
  defaultDisplay?: boolean
}

export const ImageParams = {
  fromJson(json: unknown): ImageParams {
    const fields = new JsonFields(json)
    const prompt = fields.object('prompt')
    return {
      model: fields.text('model'),
      prompt: prompt && Prompt.fromJson(prompt),
      imageMode: fields.text('image_mode'),
      references: fields.list('references')?.map(References.fromJson),
      imageCount: fields.integer('image_count'),
      defaultDisplay: fields.flag('default_display'),
    }
  },

  /** Absent prompt and references are left out, unlike the rest. */
  toJson(params: ImageParams) {
    return {
      ...withNulls({ model: params.model }),
      ...(params.prompt && { prompt: Prompt.toJson(params.prompt) }),
      ...withNulls({ image_mode: params.imageMode }),
      ...(params.references && { references: params.references.map(References.toJson) }),
      ...withNulls({ image_count: params.imageCount, default_display: params.defaultDisplay }),
    }
  },
}
