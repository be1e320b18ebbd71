import { coercedText, type Decoded, listOf, recordOf } from '../../core/json/Codec'

const Payload = recordOf({
  text: coercedText,
  toolName: coercedText,
  input: recordOf({ query: coercedText }),
  output: coercedText,
})

const Task = recordOf({
  id: coercedText,
  /** "thinking" or "tool_call", among others. */
  type: coercedText,
  state: coercedText,
  payload: Payload,
})

const Step = recordOf({
  id: coercedText,
  agentId: coercedText,
  /** "planner", "researcher" or "reporter" */
  agentName: coercedText,
  type: coercedText,
  tasks: listOf(Task),
})

/** Recorded steps of a finished research task. */
export const HistoryDeepResearchModel = recordOf({
  workflow: recordOf({ id: coercedText, name: coercedText, steps: listOf(Step) }),
})
export type HistoryDeepResearchModel = Decoded<typeof HistoryDeepResearchModel>
