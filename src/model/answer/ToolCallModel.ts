import { coercedText, type Decoded, recordOf } from '../../core/json/Codec'

/** A tool call by the assistant. */
export const ToolCallModel = recordOf({
  tool_call_id: coercedText,
  tool_name: coercedText,
  tool_input: recordOf({ query: coercedText }),
  /** For searches, a JSON string with the list of results. */
  tool_result: coercedText,
})
export type ToolCallModel = Decoded<typeof ToolCallModel>
