import { anyAsText, type Decoded, recordOf } from '../../core/json/Codec'

/** The assistant has used a tool. */
export const ToolCallModel = recordOf({
  tool_call_id: anyAsText,
  tool_name: anyAsText,
  tool_input: recordOf({ query: anyAsText }),
  /** Of a search, the JSON text of a list of results. */
  tool_result: anyAsText,
})
export type ToolCallModel = Decoded<typeof ToolCallModel>
