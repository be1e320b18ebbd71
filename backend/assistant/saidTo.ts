import { withoutGreeting } from './languages/smallTalk'
import { isSmallWord, type Language } from './languages/speech'
import { wishIn } from './wishes'

const pause = '[,.!?、，。！？]'

/**
 * What is said to somebody by that name, without it. Undefined when it only occurs: a comma has to set it off, or it comes
 * first. "Will" may be a word there, too, unless an order follows at once.
 */
export function saidTo(name: string, text: string, language: Language): string | undefined {
  const letters = name.replace(/[$()*+./?[\\\]^{|}]/g, '\\$&')
  const greeted = withoutGreeting(text)
  const setOff = new RegExp(`(?<=^|${pause}\\s*)${letters}\\s*(?:${pause}\\s*|$)`, 'iu')
  if (setOff.test(greeted)) return greeted.replace(setOff, '')
  const rest = new RegExp(`^${letters}(?!\\p{Script=Latin})\\s*(.*)`, 'isu').exec(greeted)?.[1]
  return rest && (!isSmallWord(name) || wishIn(rest, language)) ? rest : undefined
}
