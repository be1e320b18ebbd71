import { stripOpeners } from './languages/detectSmallTalk'
import { isStopWord, type Language } from './languages/translations'
import { parseIntent } from './parseIntent'

const punctuation = '[,.!?、，。！？]'

/**
 * Removes the assistant's name, or returns undefined if the text isn't addressed to it. The name has to come first or
 * stand between punctuation, and a name like "Will" also needs a request after it.
 */
export function stripAssistantName(name: string, text: string, language: Language): string | undefined {
  const escapedName = name.replace(/[$()*+./?[\\\]^{|}]/g, '\\$&')
  const withoutGreeting = stripOpeners(text)
  const nameBetweenPunctuation = new RegExp(
    `(?<=^|${punctuation}\\s*)${escapedName}\\s*(?:${punctuation}\\s*|$)`,
    'iu',
  )
  if (nameBetweenPunctuation.test(withoutGreeting)) return withoutGreeting.replace(nameBetweenPunctuation, '')
  const textAfterName = new RegExp(`^${escapedName}(?!\\p{Script=Latin})\\s*(.*)`, 'isu').exec(
    withoutGreeting,
  )?.[1]
  if (!textAfterName) return undefined
  const isAddressed = !isStopWord(name) || parseIntent(textAfterName, language)
  return isAddressed ? textAfterName : undefined
}
