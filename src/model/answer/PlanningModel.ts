import { anyAsText, type Codec, type Decoded, listOf, recordOf } from '../../core/json/Codec'

/** A plan is known by what it names, though there be nothing in it yet. */
const orEmpty = <T>(empty: T, codec: Codec<T>): Codec<T> => ({
  ...codec,
  read: (value) => (value === null ? empty : codec.read(value)),
})

/** What the assistant means to do, step by step. */
export const PlanningModel = recordOf({
  thought: anyAsText,
  title: orEmpty('', anyAsText),
  steps: orEmpty(
    [],
    listOf(recordOf({ agent_name: anyAsText, title: anyAsText, description: anyAsText, note: anyAsText })),
  ),
})
export type PlanningModel = Decoded<typeof PlanningModel>
