import { S } from './S'

type PunctuationMark = '?' | '!'

/** Puts texts together the way the language in force does. */
export const phrase = {
  /** The text as a question or a call, whether or not it has its mark already. */
  withPunctuation(text: string, mark: PunctuationMark): string {
    const bare = text.replace(/^[¿¡]|\s*[?？!！]$/g, '')
    switch (S.language) {
      case 'es':
        return `${{ '?': '¿', '!': '¡' }[mark]}${bare}${mark}`
      case 'fr':
        return `${bare}\u00a0${mark}`
      case 'ja':
      case 'zh':
        return `${bare}${{ '?': '？', '!': '！' }[mark]}`
      default:
        return `${bare}${mark}`
    }
  },

  /** What somebody or something does, as "Game Ended". */
  statement: (subject: string, verb: string) => `${subject}${wordSeparator()}${verb}`,

  /** What is to be done, as "GO Game"; some languages name the deed last. */
  imperative: (verb: string, object: string) =>
    S.language === 'ja' || S.language === 'ko'
      ? `${object}${wordSeparator()}${verb}`
      : `${verb}${wordSeparator()}${object}`,
}

const wordSeparator = () => (['ja', 'th', 'zh'].includes(S.language) ? '' : ' ')
