import { Answers } from '../assistant/answers'
import { withoutGreeting } from '../assistant/languages/smallTalk'
import { type Language, languageOf, say } from '../assistant/languages/speech'
import { nextFor, type Saying } from '../assistant/Saying'
import { topicIn, type Wish, wishIn } from '../assistant/wishes'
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
/** In letters: looking for the wish in more would keep everybody waiting. */
const longest = 2000

/** The assistant takes part in a call: it answers aloud when it is spoken to, and writes down what is too long for that. */
export class AssistantInCall {
  private readonly answers = new Answers()
  /** What it has said last, by group: its questions are answered, and "it" is what it spoke of. */
  private readonly said = new Map<string, Partial<Saying>>()

  constructor(
    private readonly backend: Backend,
    private readonly speak: (group: Group, text: string, isFinal: boolean, language: Language) => void,
  ) {}

  async hear({ group, person, text: heard, isAlone }: Remark): Promise<void> {
    const text = heard.slice(0, longest)
    const nickname = wordOf(group.assistant.nickname)
    if (!isAlone && !name.test(text) && !nickname.test(text)) return
    const question = withoutGreeting(text.replace(name, '').replace(nickname, '')) || text
    const language = languageOf(text)
    const before = this.said.get(group.id) ?? {}
    const { subject = '' } = before
    const saying = this.answerTo(question, language, before)
    const isWish = 'kind' in saying
    this.said.set(group.id, isWish ? { subject: saying.topic || subject } : saying)
    await this.pause(700)
    if (isWish) {
      this.speak(group, say(language, 'restInChat'), true, language)
      this.backend.fulfilWish(group, person, saying, language, subject)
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

  private answerTo(question: string, language: Language, { next, subject }: Partial<Saying>): Saying | Wish {
    const expected = nextFor(question, next)
    const wish = wishIn(question, language) ?? wishIn(question, 'en')
    // "He likes to draw" may be an answer.
    if (!wish || (!wish.topic && expected)) {
      return expected?.answer(question) ?? this.answers.to({ text: question, language, quoted: '' })
    }
    return wish.topic || subject ? wish : this.askAbout(wish, language)
  }

  private askAbout(wish: Wish, language: Language): Saying {
    const answer = (text: string) => {
      const topic = topicIn(text, language, wish.kind)
      return topic ? { ...wish, topic } : this.askAbout(wish, language)
    }
    return { text: say(language, 'whatAbout'), next: [{ isOpen: true, answer }] }
  }

  private pause(time: number): Promise<void> {
    return new Promise((resolve) => setTimeout(resolve, this.backend.settings.isHurried ? 0 : time).unref())
  }
}

/** "Al" isn't in "also", but some languages leave no space after a name. */
function wordOf(nickname: string): RegExp {
  const letters = nickname.replace(/[$()*+./?[\\\]^{|}]/g, '\\$&')
  return new RegExp(`(?<!\\p{Script=Latin})${letters}(?!\\p{Script=Latin})[,.!?、，]?\\s*`, 'iu')
}

/** The first paragraph as one would say it; tables and lists are for the eyes. */
function aloud(answer: string, language: Language): string {
  const [first = '', ...rest] = answer.replace(/[*_`>]|\p{Extended_Pictographic}/gu, '').split('\n\n')
  const text = first.replace(/:$/, '.').trim()
  return rest.length ? `${text} ${say(language, 'restInChat')}` : text
}
