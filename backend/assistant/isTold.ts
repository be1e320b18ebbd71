import { orders } from './languages/orders'
import { isQuestion } from './languages/smallTalk'
import { languageOf } from './languages/speech'
import { has } from './wishes'

const wishing = /^(?:i|we)(?: (?:need|want|would)\b|[’']d )/i
const persons =
  /^(?:(?:i|we|he|she|they)(?=[\s’'])|(?:ich|wir|sie|du|ihr|je|j[’']|nous|elles?|tu|estoy|voy|estou|vou|a gente|aku|saya|kami|kita|ako|siya|tayo|mình|tôi)(?!\p{L})|[我你他她]们?(?![们的])|(?:私|僕|俺)(?!の)|나는|난 |저는|전 |ฉัน|ผม|เรา)/iu
const past = /\b(?:was|were|did|had|went)\b/i

/** "We had dinner at Mario’s": neither a wish nor a subject. */
export const isTold = (text: string): boolean =>
  !wishing.test(text) &&
  (persons.test(text) ||
    past.test(text) ||
    (has(orders[languageOf(text)].tells, text) && !isQuestion(text, 'en')))
