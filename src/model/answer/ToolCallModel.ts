import { coercedText, type Decoded, recordOf } from '../../core/json/Codec'

/** The assistant has used a tool. */
export const ToolCallModel = recordOf({
  tool_call_id: coercedText,
  tool_name: coercedText,
  tool_input: recordOf({ query: coercedText }),
  /** Of a search, the JSON text of a list of results. */
  tool_result: coercedText,
})
export type ToolCallModel = Decoded<typeof ToolCallModel>
