import { S } from './S'

type PunctuationMark = '?' | '!'

/** Combines texts by the rules of the current language. */
export const phrase = {
  /** Turns a text into a question or an exclamation, even if it already ends with the mark. */
  withPunctuation(text: string, mark: PunctuationMark): string {
    const unmarkedText = text.replace(/^[¿¡]|\s*[?？!！]$/g, '')
    switch (S.language) {
      case 'es':
        return `${{ '?': '¿', '!': '¡' }[mark]}${unmarkedText}${mark}`
      case 'fr':
        return `${unmarkedText}\u00a0${mark}`
      case 'ja':
      case 'zh':
        return `${unmarkedText}${{ '?': '？', '!': '！' }[mark]}`
      default:
        return `${unmarkedText}${mark}`
    }
  },

  /** A statement such as "Game Ended". */
  statement: (subject: string, verb: string) => `${subject}${wordSeparator()}${verb}`,

  /** A command such as "GO Game". Japanese and Korean put the verb last. */
  imperative: (verb: string, object: string) =>
    S.language === 'ja' || S.language === 'ko'
      ? `${object}${wordSeparator()}${verb}`
      : `${verb}${wordSeparator()}${object}`,
}

const wordSeparator = () => (['ja', 'th', 'zh'].includes(S.language) ? '' : ' ')
