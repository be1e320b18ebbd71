import { stripGreeting } from './languages/detectSmallTalk'
import { isStopWord, type Language } from './languages/translations'
import { parseIntent } from './parseIntent'

const punctuation = '[,.!?、，。！？]'

/**
 * What is said to somebody by that name, without it. Undefined when it only occurs: a comma has to set it off, or it comes
 * first. "Will" may be a word there, too, unless an order follows at once.
 */
export function stripAssistantName(name: string, text: string, language: Language): string | undefined {
  const letters = name.replace(/[$()*+./?[\\\]^{|}]/g, '\\$&')
  const greeted = stripGreeting(text)
  const setOff = new RegExp(`(?<=^|${punctuation}\\s*)${letters}\\s*(?:${punctuation}\\s*|$)`, 'iu')
  if (setOff.test(greeted)) return greeted.replace(setOff, '')
  const rest = new RegExp(`^${letters}(?!\\p{Script=Latin})\\s*(.*)`, 'isu').exec(greeted)?.[1]
  return rest && (!isStopWord(name) || parseIntent(rest, language)) ? rest : undefined
}
