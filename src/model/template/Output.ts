import { JsonFields } from '../../core/json/JsonFields'
import { withNulls } from '../../core/json/withNulls'
import { Data } from './Data'

/** The samples that show what a template makes. */
export interface Output {
  data?: Data[]
}

export const Output = {
  fromJson(json: unknown): Output {
    return { data: new JsonFields(json).list('data')?.map(Data.fromJson) }
  },

  toJson(output: Output) {
    return withNulls({ data: output.data?.map(Data.toJson) })
  },
}
