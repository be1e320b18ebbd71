/*
 * Defines the traits of the assistant's persona and the two ways to change them: setting one and
 * clearing all. The pages go through personaTraits to render titles, values and options, and hand
 * the tapped trait back to setPersona. Both changes wait for the back end and then replace
 * group.zorviPersona with a new object, which the observing components pick up.
 */
import { runInAction } from 'mobx'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { ask } from '../../core/api/ask'
import { locator } from '../../core/ServiceLocator'
import { fetchGroupId } from '../../im/loadMembers'
import { S } from '../../l10n/S'
import type { GroupChat } from '../../model/group/GroupChat'
import { resetAssistantPersona, setAssistantPersonaTrait } from '../../model/group/settingEndpoints'
import type { PersonaOption, ZorviPersonaModel } from '../../model/group/ZorviPersonaModel'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import type { PersonaIconType } from '../../ui/widgets/PersonaIconUtils'
import { showLoadingAndErrors } from '../showLoadingAndErrors'

/** A trait of the assistant's persona. */
export interface PersonaTrait {
  /**
   * Doubles as the key into data (names to show) and dataKey (keys for icons), and as the type in
   * the request.
   */
  type: 'MBTI' | 'Zodiac' | 'Gender' | 'Tone'
  /** Icon set of its values, if they have icons. */
  icon?: PersonaIconType
  title: () => string
  /**
   * Undefined if the model has no such options, for instance before it is loaded.
   */
  options: (model: ZorviPersonaModel) => readonly PersonaOption[] | undefined
}

/**
 * Tags and rows appear in this order. Tone has no icon set, so its values are shown by name.
 */
export const personaTraits: readonly PersonaTrait[] = [
  { type: 'MBTI', icon: 'mbti', title: () => S.current.mbti, options: (model) => model.mbtiOptions },
  { type: 'Zodiac', icon: 'zodiac', title: () => S.current.zodiac, options: (model) => model.zodiacOptions },
  { type: 'Gender', icon: 'gender', title: () => S.current.gender, options: (model) => model.genderOptions },
  { type: 'Tone', title: () => S.current.tone, options: (model) => model.toneOptions },
]

/** Changes one trait of the assistant's persona. If that fails, shows an error and resolves to false. */
export async function setPersona(
  group: GroupChat,
  { type }: PersonaTrait,
  { key = '', name = '' }: PersonaOption,
): Promise<boolean> {
  locator.find(AnalyticsManager).event(AnalyticEvent.groupChatZorviPersonaChanged)
  const { imGroupId } = group
  const request = ask(setAssistantPersonaTrait, { third_group_id: imGroupId, type, code: key })
  if (!(await showLoadingAndErrors(request))) return false
  // Taken only now, because the persona may have been replaced during the request.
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

/** Removes the assistant's persona. If that fails, shows an error. */
export async function resetPersona(group: GroupChat): Promise<void> {
  // This call needs the ID from fetchGroupId, not imGroupId. Chaining the two makes one promise,
  // so the loading state spans both.
  const request = fetchGroupId(group).then((group_id) => ask(resetAssistantPersona, { group_id }))
  if (!(await showLoadingAndErrors(request))) return
  runInAction(() => {
    // Only the values go. The options stay, so the selection pages still count as loaded and have
    // something to offer.
    group.zorviPersona = { ...group.zorviPersona, data: {}, dataKey: {} }
  })
}
