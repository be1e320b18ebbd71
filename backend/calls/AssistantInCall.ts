import { type AssistantReply, type ExpectedReply, stripReplyFiller } from '../assistant/AssistantReply'
import { CannedAnswers } from '../assistant/CannedAnswers'
import { ExpectedReplies } from '../assistant/ExpectedReplies'
import { stripGreeting } from '../assistant/languages/detectSmallTalk'
import { detectLanguage, type Language, translate } from '../assistant/languages/translations'
import { type Intent, parseIntent } from '../assistant/parseIntent'
import { couldBeAnswer, resolveIntent, resolveReferredTopic } from '../assistant/resolveIntent'
import { stripAssistantName } from '../assistant/stripAssistantName'
import type { Backend } from '../Backend'
import type { Group } from '../groups/Groups'
import type { User } from '../groups/MessagePayload'

export interface Utterance {
  group: Group
  person: User
  text: string
  /** Nobody else is there who could be meant. */
  isAloneWithAssistant: boolean
}

/** As recognisers write it. */
const wakeWord = /\b[zs]or[vb](y|i|ie|ee)\b[,.!?]?\s*/i
const wordDelay = 160
/** Until what somebody has said stands in the chat: their phone waits a second for more. */
const transcriptDelay = 1500
/** In letters: looking for the wish in more would keep everybody waiting. */
const maxTextLength = 2000

/** The assistant takes part in a call: it answers aloud when it is spoken to, and writes down what is too long for that. */
export class AssistantInCall {
  private readonly answers = new CannedAnswers()
  /** What it has asked last, by group: "it" is what they spoke of. */
  private readonly expectations = new ExpectedReplies<ExpectedReply>()
  /** By group, the one in which it was spoken to last: "Folien" doesn't tell. */
  private readonly languages = new Map<string, Language>()

  constructor(
    private readonly backend: Backend,
    private readonly speak: (group: Group, text: string, isFinal: boolean, language: Language) => void,
  ) {}

  async handleSpeech({ group, person, text: heard, isAloneWithAssistant }: Utterance): Promise<void> {
    const text = heard.slice(0, maxTextLength)
    const language = detectLanguage(text, this.languages.get(group.id))
    const called = wakeWord.test(text)
      ? text.replace(wakeWord, '')
      : stripAssistantName(group.assistant.nickname, text, language)
    const question = stripGreeting(called ?? text) || text
    // Called with each remark: it may be what the next one answers.
    const isAnswer = this.expectations.isUnmentionedAnswer(group.id, person.id, question)
    const isOverheard = called === undefined
    if (isOverheard && !isAnswer && !isAloneWithAssistant) return
    this.languages.set(group.id, language)
    const remark = { group, asker: person, text: question }
    const { expectation, isOpen, ...spokenOf } = this.expectations.matchAndClear(remark)
    const saying = this.answerTo(question, language, expectation, spokenOf, isOverheard || isOpen)
    const isQuestionWritten = this.delay(transcriptDelay)
    await this.delay(700)
    if ('kind' in saying) {
      this.expectations.expect(remark, [], saying.topic)
      this.speak(group, translate(language, 'restInChat'), true, language)
      this.backend.startAssistantTask(group, person, saying, language)
      return
    }
    const whole = [saying.text, saying.followUpQuestion].filter(Boolean).join('\n\n')
    const answer = whole.replaceAll('{name}', () => person.username)
    const words = spokenText(answer, language).split(' ')
    for (let count = 3; count < words.length; count += 3) {
      this.speak(group, words.slice(0, count).join(' '), false, language)
      await this.delay(3 * wordDelay)
    }
    this.speak(group, words.join(' '), true, language)
    this.expectations.expect(remark, saying.expectedReplies ?? [], saying.currentTopic, saying.isTopicImplied)
    await isQuestionWritten
    this.backend.groupMessages.post(group, { content: answer })
  }

  private answerTo(
    question: string,
    language: Language,
    expected: ExpectedReply | undefined,
    spokenOf: { subject: string; isOffered: boolean },
    isGuess: boolean,
  ): AssistantReply | Intent {
    const wish = parseIntent(question, language)
    if (wish && !(expected && couldBeAnswer(wish, question))) {
      const subject = resolveReferredTopic(wish, question, spokenOf)
      return resolveIntent({ ...wish, isGuess: wish.isGuess || isGuess }, language, { subject })
    }
    return (
      expected?.respond(stripReplyFiller(question), language) ??
      this.answers.answer({ text: question, language, quoted: '' })
    )
  }

  private delay(time: number): Promise<void> {
    return new Promise((resolve) => setTimeout(resolve, this.backend.settings.skipsDelays ? 0 : time).unref())
  }
}

/** The first paragraph as one would say it; tables and lists are for the eyes. */
function spokenText(answer: string, language: Language): string {
  const [first = '', ...rest] = answer.replace(/[*_`>]|\p{Extended_Pictographic}/gu, '').split('\n\n')
  const text = first.replace(/:$/, '.').trim()
  return rest.length ? `${text} ${translate(language, 'restInChat')}` : text
}
