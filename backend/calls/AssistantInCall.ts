import { type AssistantReply, type ExpectedReply, extractAnswer } from '../assistant/AssistantReply'
import { CannedAnswers } from '../assistant/CannedAnswers'
import { clarifyIntent, couldBeAnswer, resolveReferredTopic } from '../assistant/clarifyIntent'
import { ExpectedReplies } from '../assistant/ExpectedReplies'
import { stripOpeners } from '../assistant/languages/detectSmallTalk'
import { detectLanguage, type Language, translate } from '../assistant/languages/translations'
import { type Intent, parseIntent } from '../assistant/parseIntent'
import { stripAssistantName } from '../assistant/stripAssistantName'
import type { Backend } from '../Backend'
import type { Group } from '../groups/Groups'
import type { User } from '../groups/MessagePayload'

export interface Utterance {
  group: Group
  speaker: User
  text: string
  /** No other user is in the call, so everything that is said is meant for the assistant. */
  isAloneWithAssistant: boolean
}

/** The spellings of “Zorvi” that speech recognition produces. */
const wakeWord = /\b[zs]or[vb](y|i|ie|ee)\b[,.!?]?\s*/i
/** Before the assistant answers, in ms. */
const thinkingDelay = 700
const wordDelay = 160
const wordsPerSubtitle = 3
/** Time until a user's words appear in the chat, in ms. Their phone first waits a second for more speech. */
const transcriptDelay = 1500
/** In characters. Parsing longer texts takes so long that it would block all other requests. */
const maxTextLength = 2000

/** The assistant as a participant in calls. Answers aloud when spoken to, and posts the full answer in the chat. */
export class AssistantInCall {
  private readonly answers = new CannedAnswers()
  /** The assistant's latest question in each group, and the topic that “it” refers to. */
  private readonly expectedReplies = new ExpectedReplies<ExpectedReply>()
  /**
   * The language that was last used with the assistant in each group, for texts like “Folien” that are too short to
   * tell.
   */
  private readonly languages = new Map<string, Language>()

  constructor(
    private readonly backend: Backend,
    private readonly speak: (
      group: Group,
      text: string,
      options: { isFinal: boolean; language: Language },
    ) => void,
  ) {}

  async handleSpeech({ group, speaker, text: utterance, isAloneWithAssistant }: Utterance): Promise<void> {
    const text = utterance.slice(0, maxTextLength)
    const language = detectLanguage(text, this.languages.get(group.id))
    const addressedText = wakeWord.test(text)
      ? text.replace(wakeWord, '')
      : stripAssistantName(group.assistant.nickname, text, language)
    const question = stripOpeners(addressedText ?? text) || text
    // `consumeUnmentionedAnswer` has to see every remark, because only the first one after a question can be its answer.
    const isAnswer = this.expectedReplies.consumeUnmentionedAnswer(group.id, speaker.id, question)
    const isOverheard = addressedText === undefined
    if (isOverheard && !isAnswer && !isAloneWithAssistant) return
    this.languages.set(group.id, language)
    const request = { group, asker: speaker, text: question }
    const { expectedReply, acceptsAnyText, ...previousTopic } = this.expectedReplies.matchAndClear(request)
    const reply = this.answerTo(
      question,
      language,
      expectedReply,
      previousTopic,
      isOverheard || acceptsAnyText,
    )
    const transcriptPosted = this.delay(transcriptDelay)
    await this.delay(thinkingDelay)
    if ('kind' in reply) {
      this.expectedReplies.expect(request, [], { currentTopic: reply.topic })
      this.speak(group, translate(language, 'restInChat'), { isFinal: true, language })
      this.backend.startAssistantTask(group, speaker, reply, language)
      return
    }
    const fullText = [reply.text, reply.followUpQuestion].filter(Boolean).join('\n\n')
    const answer = fullText.replaceAll('{name}', () => speaker.username)
    const words = spokenText(answer, language).split(' ')
    for (let wordCount = wordsPerSubtitle; wordCount < words.length; wordCount += wordsPerSubtitle) {
      this.speak(group, words.slice(0, wordCount).join(' '), { isFinal: false, language })
      await this.delay(wordsPerSubtitle * wordDelay)
    }
    this.speak(group, words.join(' '), { isFinal: true, language })
    const { expectedReplies = [], currentTopic, isTopicImplied } = reply
    this.expectedReplies.expect(request, expectedReplies, { currentTopic, isTopicImplied })
    await transcriptPosted
    this.backend.groupMessages.post(group, { content: answer })
  }

  private answerTo(
    question: string,
    language: Language,
    expectedReply: ExpectedReply | undefined,
    previousTopic: { currentTopic: string; isTopicImplied: boolean },
    isGuess: boolean,
  ): AssistantReply | Intent {
    const intent = parseIntent(question, language)
    const isAnswer = intent && expectedReply && couldBeAnswer(intent, question)
    if (intent && !isAnswer) {
      const referredTopic = resolveReferredTopic(intent, question, previousTopic)
      return clarifyIntent({ ...intent, isGuess: intent.isGuess || isGuess }, language, { referredTopic })
    }
    return (
      expectedReply?.respond(extractAnswer(question), language) ??
      this.answers.answer({ text: question, language, quoted: '' })
    )
  }

  private delay(ms: number): Promise<void> {
    return new Promise((resolve) => setTimeout(resolve, this.backend.settings.skipsDelays ? 0 : ms).unref())
  }
}

/** The first paragraph without formatting. Tables and lists are only readable in the chat. */
function spokenText(answer: string, language: Language): string {
  const [first = '', ...rest] = answer.replace(/[*_`>]|\p{Extended_Pictographic}/gu, '').split('\n\n')
  const text = first.replace(/:$/, '.').trim()
  return rest.length ? `${text} ${translate(language, 'restInChat')}` : text
}
