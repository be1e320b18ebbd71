import { type Codec, coercedText, type Decoded, listOf, recordOf } from '../../core/json/Codec'

/** A plan is known by what it names, though there be nothing in it yet. */
const nullAsEmpty = <T>(empty: T, codec: Codec<T>): Codec<T> => ({
  ...codec,
  read: (value) => (value === null ? empty : codec.read(value)),
})

/** What the assistant means to do, step by step. */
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
