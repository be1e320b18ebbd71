import { Answers } from '../assistant/answers'
import { Expectations } from '../assistant/Expectations'
import { withoutGreeting } from '../assistant/languages/smallTalk'
import { type Language, languageOf, say } from '../assistant/languages/speech'
import { type Next, plainly, type Saying } from '../assistant/Saying'
import { saidTo } from '../assistant/saidTo'
import { mayAnswer, referredSubject, settle } from '../assistant/settle'
import { type Wish, wishIn } from '../assistant/wishes'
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
const zorvi = /\b[zs]or[vb](y|i|ie|ee)\b[,.!?]?\s*/i
const wordTime = 160
/** Until what somebody has said stands in the chat: their phone waits a second for more. */
const writingTime = 1500
/** In letters: looking for the wish in more would keep everybody waiting. */
const longest = 2000

/** The assistant takes part in a call: it answers aloud when it is spoken to, and writes down what is too long for that. */
export class AssistantInCall {
  private readonly answers = new Answers()
  /** What it has asked last, by group: "it" is what they spoke of. */
  private readonly expectations = new Expectations<Next>()
  /** By group, the one in which it was spoken to last: "Folien" doesn't tell. */
  private readonly languages = new Map<string, Language>()

  constructor(
    private readonly backend: Backend,
    private readonly speak: (group: Group, text: string, isFinal: boolean, language: Language) => void,
  ) {}

  async hear({ group, person, text: heard, isAlone }: Remark): Promise<void> {
    const text = heard.slice(0, longest)
    const language = languageOf(text, this.languages.get(group.id))
    const called = zorvi.test(text)
      ? text.replace(zorvi, '')
      : saidTo(group.assistant.nickname, text, language)
    const question = withoutGreeting(called ?? text) || text
    // Called with each remark: it may be what the next one answers.
    const isAnswer = this.expectations.isAnswer(group.id, person.id, question)
    const isOverheard = called === undefined
    if (isOverheard && !isAnswer && !isAlone) return
    this.languages.set(group.id, language)
    const remark = { group, asker: person, text: question }
    const { expectation, isOpen, ...spokenOf } = this.expectations.take(remark)
    const saying = this.answerTo(question, language, expectation, spokenOf, isOverheard || isOpen)
    const isQuestionWritten = this.pause(writingTime)
    await this.pause(700)
    if ('kind' in saying) {
      this.expectations.expect(remark, [], saying.topic)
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
    this.expectations.expect(remark, saying.next ?? [], saying.subject, saying.isOffered)
    await isQuestionWritten
    this.backend.groupMessages.post(group, { content: answer })
  }

  private answerTo(
    question: string,
    language: Language,
    expected: Next | undefined,
    spokenOf: { subject: string; isOffered: boolean },
    isGuess: boolean,
  ): Saying | Wish {
    const wish = wishIn(question, language)
    if (wish && !(expected && mayAnswer(wish, question))) {
      const subject = referredSubject(wish, question, spokenOf)
      return settle({ ...wish, isGuess: wish.isGuess || isGuess }, language, { subject })
    }
    return (
      expected?.answer(plainly(question), language) ??
      this.answers.to({ text: question, language, quoted: '' })
    )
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
