import { type Codec, coercedText, type Decoded, listOf, recordOf } from '../../core/json/Codec'

/** Reads null as an empty value. A plan is recognized by its fields, even if they are still empty. */
const nullAsEmpty = <T>(empty: T, codec: Codec<T>): Codec<T> => ({
  ...codec,
  read: (value) => (value === null ? empty : codec.read(value)),
})

/** The assistant's plan for a task, step by step. */
export const PlanningModel = recordOf({
  thought: coercedText,
  title: nullAsEmpty('', coercedText),
  steps: nullAsEmpty(
    [],
    listOf(
      recordOf({ agent_name: coercedText, title: coercedText, description: coercedText, note: coercedText }),
    ),
  ),
})
export type PlanningModel = Decoded<typeof PlanningModel>
