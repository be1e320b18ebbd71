import { runInAction } from 'mobx'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { ask } from '../../core/api/ask'
import { locator } from '../../core/ServiceLocator'
import { fetchGroupId } from '../../im/loadGroup'
import { S } from '../../l10n/S'
import type { GroupChat } from '../../model/group/GroupChat'
import { deleteGroupPersona, setGroupPersonaTrait } from '../../model/group/settingCalls'
import type { PersonaOption, ZorviPersonaModel } from '../../model/group/ZorviPersonaModel'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import type { PersonaIconType } from '../../ui/widgets/PersonaIconUtils'
import { requestWithFeedback } from '../requestWithFeedback'

/** One side of the assistant's character. */
export interface PersonaTrait {
  type: 'MBTI' | 'Zodiac' | 'Gender' | 'Tone'
  /** Its values have signs of this kind. */
  icon?: PersonaIconType
  title: () => string
  options: (model: ZorviPersonaModel) => readonly PersonaOption[] | undefined
}

export const personaTraits: readonly PersonaTrait[] = [
  { type: 'MBTI', icon: 'mbti', title: () => S.current.mbti, options: (model) => model.mbtiOptions },
  { type: 'Zodiac', icon: 'zodiac', title: () => S.current.zodiac, options: (model) => model.zodiacOptions },
  { type: 'Gender', icon: 'gender', title: () => S.current.gender, options: (model) => model.genderOptions },
  { type: 'Tone', title: () => S.current.tone, options: (model) => model.toneOptions },
]

/** True when the back end has taken it; otherwise the user has been told why not. */
export async function setPersona(
  group: GroupChat,
  { type }: PersonaTrait,
  { key = '', name = '' }: PersonaOption,
): Promise<boolean> {
  locator.find(AnalyticsManager).event(AnalyticEvent.groupChatZorviPersonaChanged)
  const { imGroupId } = group
  if (!(await requestWithFeedback(ask(setGroupPersonaTrait, { third_group_id: imGroupId, type, code: key }))))
    return false
  const { zorviPersona: model } = group
  runInAction(() => {
    group.zorviPersona = {
      ...model,
      data: { ...model?.data, [type]: name },
      dataKey: { ...model?.dataKey, [type]: key },
    }
  })
  return true
}

/** The assistant is itself again. A failure is told and changes nothing. */
export async function resetPersona(group: GroupChat): Promise<void> {
  const asking = fetchGroupId(group).then((group_id) => ask(deleteGroupPersona, { group_id }))
  if (!(await requestWithFeedback(asking))) return
  runInAction(() => {
    group.zorviPersona = { ...group.zorviPersona, data: {}, dataKey: {} }
  })
}
