import { type Language, translate } from '../assistant/languages/translations'

/** The first paragraph of an answer without formatting and @. Tables and lists are only readable in the chat. */
export function spokenText(answer: string, language: Language): string {
  const [first = '', ...rest] = answer
    // Escaped punctuation is part of the text.
    .replace(/\\([!-/:-@[-`{-~])|(?<!\w)@|[*_`>]|\p{Extended_Pictographic}/gu, '$1')
    .split('\n\n')
  const text = first.replace(/:$/, '.').trim()
  return rest.length ? `${text} ${translate(language, 'restInChat')}` : text
}
