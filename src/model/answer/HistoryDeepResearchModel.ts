import { anyAsText, type Decoded, listOf, recordOf } from '../../core/json/Codec'

const Payload = recordOf({
  text: anyAsText,
  toolName: anyAsText,
  input: recordOf({ query: anyAsText }),
  output: anyAsText,
})

const Task = recordOf({
  id: anyAsText,
  /** "thinking" or "tool_call", among others. */
  type: anyAsText,
  state: anyAsText,
  payload: Payload,
})

const Step = recordOf({
  id: anyAsText,
  agentId: anyAsText,
  /** "planner", "researcher" or "reporter" */
  agentName: anyAsText,
  type: anyAsText,
  tasks: listOf(Task),
})

/** How the assistant came to the result of a research, to be played again. */
export const HistoryDeepResearchModel = recordOf({
  workflow: recordOf({ id: anyAsText, name: anyAsText, steps: listOf(Step) }),
})
export type HistoryDeepResearchModel = Decoded<typeof HistoryDeepResearchModel>
