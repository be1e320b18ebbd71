import { anyAsText, type Decoded, listOf, recordOf } from '../../core/json/Codec'

/** What the assistant means to do, step by step. */
export const PlanningModel = recordOf({
  thought: anyAsText,
  title: anyAsText,
  steps: listOf(
    recordOf({ agent_name: anyAsText, title: anyAsText, description: anyAsText, note: anyAsText }),
  ),
})
export type PlanningModel = Decoded<typeof PlanningModel>
