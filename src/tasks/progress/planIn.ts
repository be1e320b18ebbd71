import { objectIn } from '../../core/json/Codec'
import { completedJson } from '../../core/json/completedJson'
import { PlanningModel } from '../../model/answer/PlanningModel'

/** The plan that a text holds, also one that is still being written. */
export function planIn(text: string): PlanningModel | undefined {
  const json = text.replace(/```(json)?/g, '').trim()
  return json.startsWith('{') ? PlanningModel.read(objectIn(completedJson(json))) : undefined
}
