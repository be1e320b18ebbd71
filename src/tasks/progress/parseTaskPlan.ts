import { parseJsonObject } from '../../core/json/Codec'
import { completePartialJson } from '../../core/json/completePartialJson'
import { PlanningModel } from '../../model/answer/PlanningModel'

/** Parses the plan in a text, even if it's incomplete because the text is still streaming. */
export function parseTaskPlan(text: string): PlanningModel | undefined {
  const json = text.replace(/```(json)?/g, '').trim()
  const parsed = json.startsWith('{') ? parseJsonObject(completePartialJson(json)) : undefined
  const plan = PlanningModel.read(parsed && { ...parsed, steps: withStepTitles(parsed.steps) })
  // The last step may still be empty.
  return plan?.steps
    ? { ...plan, steps: plan.steps.filter(({ title, description }) => title || description) }
    : plan
}

/** Steps may also be plain strings. */
const withStepTitles = (steps: unknown) =>
  Array.isArray(steps) ? steps.map((step) => (typeof step === 'string' ? { title: step } : step)) : steps
