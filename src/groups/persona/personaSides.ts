/*
 * Describes the four sides of the assistant's character and stores a choice for one of them. A
 * side ties together its title, its options in the loaded model and the type under which its value
 * is kept. setPersona sends the choice first and changes the group only after the back end has
 * accepted it.
 */
import { runInAction } from 'mobx'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { ask } from '../../core/api/ask'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { showFailToast } from '../../core/feedback/toastUtil'
import { locator } from '../../core/ServiceLocator'
import { failureText } from '../../l10n/failureText'
import { S } from '../../l10n/S'
import type { GroupChat } from '../../model/group/GroupChat'
import { setPersonaToGroup } from '../../model/group/settingCalls'
import type { PersonaOption, ZorviPersonaModel } from '../../model/group/ZorviPersonaModel'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import type { PersonaIconType } from '../../ui/widgets/PersonaIconUtils'

/** One side of the assistant's character. */
export interface PersonaSide {
  /**
   * Sent to the back end, and also the key of the value in data and dataKey.
   */
  type: 'MBTI' | 'Zodiac' | 'Gender' | 'Tone'
  /** Its values have signs of this kind. */
  icon?: PersonaIconType
  /**
   * A function, so that the text is looked up in the current language on each call.
   */
  title: () => string
  options: (model: ZorviPersonaModel) => readonly PersonaOption[] | undefined
}

export const personaSides: readonly PersonaSide[] = [
  { type: 'MBTI', icon: 'mbti', title: () => S.current.mbti, options: (model) => model.mbtiOptions },
  { type: 'Zodiac', icon: 'zodiac', title: () => S.current.zodiac, options: (model) => model.zodiacOptions },
  { type: 'Gender', icon: 'gender', title: () => S.current.gender, options: (model) => model.genderOptions },
  { type: 'Tone', title: () => S.current.tone, options: (model) => model.toneOptions },
]

/** True when the back end has taken it; otherwise the user has been told why not. */
export async function setPersona(
  group: GroupChat,
  { type }: PersonaSide,
  { key = '', name = '' }: PersonaOption,
): Promise<boolean> {
  // Counts attempts: the event is sent before the outcome is known.
  locator.find(AnalyticsManager).event(AnalyticEvent.groupChatZorviPersonaChanged)
  LoadingUtil.show()
  const reply = await ask(setPersonaToGroup, { third_group_id: group.imGroupId, type, code: key })
  LoadingUtil.dismiss()
  if (reply.status !== 200) {
    showFailToast(failureText(reply))
    return false
  }
  // Read after the request, so that a side changed meanwhile isn't overwritten with its older
  // value.
  const { zorviPersona: model } = group
  runInAction(() => {
    // For Tone, an option with key 'a' and name 'b' gives data.Tone 'b' and dataKey.Tone 'a'; the
    // other sides keep theirs.
    group.zorviPersona = {
      ...model,
      data: { ...model?.data, [type]: name },
      dataKey: { ...model?.dataKey, [type]: key },
    }
  })
  return true
}
