import { parseJsonObject } from '../../core/json/Codec'
import { completePartialJson } from '../../core/json/completePartialJson'
import { PlanningModel } from '../../model/answer/PlanningModel'

/** The plan that a text holds, also one that is still being written. */
export function parsePlan(text: string): PlanningModel | undefined {
  const json = text.replace(/```(json)?/g, '').trim()
  const written = json.startsWith('{') ? parseJsonObject(completePartialJson(json)) : undefined
  const plan = PlanningModel.read(written && { ...written, steps: withStepTitles(written.steps) })
  // A step of which nothing has been said yet.
  return plan?.steps
    ? { ...plan, steps: plan.steps.filter(({ title, description }) => title || description) }
    : plan
}

/** A step may be a mere text. */
const withStepTitles = (steps: unknown) =>
  Array.isArray(steps) ? steps.map((step) => (typeof step === 'string' ? { title: step } : step)) : steps
