import { Answers } from '../assistant/answers'
import { withoutGreeting } from '../assistant/languages/smallTalk'
import { type Language, languageOf, say } from '../assistant/languages/speech'
import { type Next, nextFor } from '../assistant/Saying'
import type { Backend } from '../Backend'
import type { Group } from '../groups/Groups'
import type { Person } from '../groups/MessagePayload'

export interface Remark {
  group: Group
  person: Person
  text: string
  /** Nobody else is there who could be meant. */
  isAlone: boolean
}

/** As recognisers write it. */
const name = /\b[zs]or[vb](y|i|ie|ee)\b[,.!?]?\s*/i
const wordTime = 160

/** The assistant takes part in a call: it answers aloud when it is spoken to, and writes down what is too long for that. */
export class AssistantInCall {
  private readonly answers = new Answers()
  /** What it has asked, by group. */
  private readonly asked = new Map<string, Next[]>()

  constructor(
    private readonly backend: Backend,
    private readonly speak: (group: Group, text: string, isFinal: boolean, language: Language) => void,
  ) {}

  async hear({ group, person, text, isAlone }: Remark): Promise<void> {
    const isMeant = isAlone || name.test(text) || text.includes(group.assistant.nickname)
    if (!isMeant) return
    const question = withoutGreeting(text.replace(name, ''))
    const language = languageOf(text)
    const next = nextFor(question, this.asked.get(group.id))
    const saying = next?.answer(question) ?? this.answers.to({ text: question || text, language, quoted: '' })
    const isWish = 'kind' in saying
    this.asked.set(group.id, isWish ? [] : (saying.next ?? []))
    await this.pause(700)
    if (isWish) {
      this.speak(group, say(language, 'restInChat'), true, language)
      this.backend.fulfilWish(group, person, saying, language)
      return
    }
    const whole = [saying.text, saying.question].filter(Boolean).join('\n\n')
    const answer = whole.replaceAll('{name}', () => person.username)
    const words = aloud(answer, language).split(' ')
    for (let count = 3; count < words.length; count += 3) {
      this.speak(group, words.slice(0, count).join(' '), false, language)
      await this.pause(3 * wordTime)
    }
    this.speak(group, words.join(' '), true, language)
    this.backend.groupMessages.post(group, { content: answer })
  }

  private pause(time: number): Promise<void> {
    return new Promise((resolve) => setTimeout(resolve, this.backend.settings.isHurried ? 0 : time).unref())
  }
}

/** The first paragraph as one would say it; tables and lists are for the eyes. */
function aloud(answer: string, language: Language): string {
  const [first = '', ...rest] = answer.replace(/[*_`>]|\p{Extended_Pictographic}/gu, '').split('\n\n')
  const text = first.replace(/:$/, '.').trim()
  return rest.length ? `${text} ${say(language, 'restInChat')}` : text
}
