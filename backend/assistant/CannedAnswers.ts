import { type AssistantReply, type ExpectedReply, moreRequest } from './AssistantReply'
import { draftLetter } from './advice/draftLetter'
import { planTrip } from './advice/planTrip'
import { splitCosts } from './advice/splitCosts'
import { suggestDish } from './advice/suggestDish'
import { suggestGift } from './advice/suggestGift'
import { suggestMovie } from './advice/suggestMovie'
import { askForTopic, expectTopicFor, isOneOrTwoWords } from './clarifyIntent'
import { detectSmallTalk, isQuestion } from './languages/detectSmallTalk'
import { type Language, maskLinks, translationsFor } from './languages/translations'
import { yes } from './languages/yesNo'
import { normalizeTopic } from './normalizeTopic'
import { intentKinds, parseIntent } from './parseIntent'
import type { Question } from './ReplyContext'

type UserQuestion = Pick<Question, 'text' | 'language' | 'quoted' | 'shared' | 'file'>

interface AnswerRule {
  pattern: RegExp
  /** Also matches statements such as "I’m so tired". */
  matchesStatements?: true
  /** Texts are used in turn, so that asking again brings a new one. `{name}` stands for the asker's name. */
  answers: string[] | ((question: string, turn: number) => AssistantReply)
}

/** Captures two options that the user can't decide between. */
const comparisonPattern =
  /(?:which (?:one )?is better,?|compare|between|better[,:]?|should (?:i|we) (?:take|get|buy|choose|go to|go for)|^)\s*(?:the |a |an )?(.{2,40}?),? (?:and|or|vs\.?|versus|with) (?:the |a |an )?(.{2,40}?)(?: for (?:me|us))?[?.!]*$/i

function compareOptions(question: string): AssistantReply {
  const [, one = 'the first', other = 'the second'] = comparisonPattern.exec(question) ?? []
  const text = `**${one.charAt(0).toUpperCase() + one.slice(1)}** or **${other}**? Ask three questions about each:\n\n| | Ask |\n|---|---|\n| **Money** | What does it cost over a year, not just today? |\n| **Time** | Which one is easier on an ordinary Tuesday? |\n| **Regret** | Which one would you miss? |\n\nStill a tie? Go with the one that’s easier to undo.`
  const followUpQuestion = `Want me to write a report comparing **${one}** and **${other}**?`
  return {
    text,
    followUpQuestion,
    expectedReplies: [{ pattern: yes, respond: () => ({ kind: 'research', topic: `${one} or ${other}` }) }],
  }
}

/** The first match is used. */
const answerRules: AnswerRule[] = [
  {
    pattern:
      /\b(?:invite|add|bring in)\b.*\b(?:friends?|someone|somebody|people|members?|my \w+|to (?:the|this|my|a|our) (?:group|chat))$/i,
    answers: [
      'Open the group and tap **···** at the top. **Add** is for people you know, and the **QR Code** is for everybody else.',
    ],
  },
  {
    pattern: /\b(?:change|edit|set|new)\b.*\bmy (?:profile|picture|photo|avatar|name|username)\b/i,
    answers: [
      'Tap the gear at the top of the home page. Your profile is there, with **Edit** under your picture.',
    ],
  },
  {
    pattern: /\b(?:delete|close|remove)\b.*\baccount\b/i,
    answers: [
      'Tap the gear at the top of the home page: **Delete Account** is the very last line. I’d miss you, {name}.',
    ],
  },
  {
    pattern: /\b(?:delete|recall|unsend|take back)\b.*\b(?:that|this|it|messages?)$/i,
    answers: ['Press and hold your message and choose **Recall**. You have ten minutes.'],
  },
  {
    pattern:
      /\b(?:speak|talk|write|answer)\b.*\b(?:german|spanish|french|portuguese|japanese|korean|chinese|thai|vietnamese|indonesian|malay|filipino|tagalog)\b/i,
    answers: ['Just write to me in that language, {name}, and I’ll answer in it.'],
  },
  {
    pattern: /\btranslate\b|\bhow do (?:you|i|we) say\b/i,
    answers: [
      'I speak a few languages, {name}, but I’m not a translator. A translation app will do a better job.',
    ],
  },
  {
    pattern:
      /^(?:(?:please|(?:can|could) you|help (?:me|us)|(?:i|we) need) )*(?:(?:write|draft) (?:to\b|(?:\S+ ){0,3}(?:invitation|e?mail|letter|note|message|text)\b(?! about))|(?:an? )?(?:invitation|e?mail|letter|text) (?:to|for)\b)|^invite\b.* to /i,
    matchesStatements: true,
    answers: (question) => draftLetter(question),
  },
  {
    pattern: /^(?!(?:what|who|how|why)\b).*\b(?:an?|another) (?:[\w-]+ )?story\b/i,
    answers: ['I know one where you decide what happens next. Say *“game”* and we’ll start.'],
  },
  {
    pattern: /^(?:what do you mean|why|how come|really|seriously|are you sure)$/i,
    answers: [
      'That’s just my take, {name}, and I could be wrong. If it matters, check it with somebody who knows.',
    ],
  },
  {
    pattern: /^(?:you (?:choose|decide)|surprise me)$/i,
    answers: [
      'OK, my call: **pizza, and a movie nobody has seen**. 🍕',
      'Then it’s **a walk, with cake at the end**. 🍰',
    ],
  },
  {
    pattern:
      /^who(?:[’']?s| is)(?: else)? (?:in|coming|up for)\b|^who (?:else )?(?:wants|would like)\b|^any(?:one|body)\b.*\b(?:up for|wants?|coming|in)\b|\b(?:vote|poll)$/i,
    answers: ['Show of hands, everybody! Press and hold this message and add an emoji if you’re in.'],
  },
  {
    pattern: /^compare\b|\b(?:vs|versus)\b|^which (?:one )?is better|^should (?:i|we) .+ or\b/i,
    answers: compareOptions,
  },
  { pattern: /\b(?:hungry|starving)\b/i, matchesStatements: true, answers: suggestDish },
  {
    pattern: /\b(?:cook|dinner|lunch|recipe|breakfast|supper)\b|\bwhat .*\beat\b/i,
    answers: suggestDish,
  },
  {
    pattern:
      /\b(?:film|movie|series|netflix|cinema)s?\b|\bwatch (?:tonight|together|something)\b|\b(?:we|to) watch$/i,
    answers: suggestMovie,
  },
  {
    pattern:
      /\b(?:trip|travel|holidays?|vacation|itinerary|getaway)\b|\b(?:go|going|fly|drive) to [\w’'-]+ (?:next|this|for|in|on)\b|\b(?:plan|spend|visit)\b.*\b(?:days?|weekend|week|city)\b/i,
    answers: (question) => planTrip(question),
  },
  { pattern: /\b(?:gift|present)s?\b|\bfor .*\b(?:birthday|anniversary)\b/i, answers: suggestGift },
  {
    pattern: /\b(?:budget|split|bill|owes?|expenses|paid)\b/i,
    answers: splitCosts,
  },
  {
    pattern: /\bhelp\b.*\bwith\b/i,
    answers: () => ({
      text: 'Sure! Send me the question, and I’ll look it up.',
      expectedReplies: [expectTopicFor('search')],
    }),
  },
  {
    pattern: /\bparty\b/i,
    answers: [
      '**A party** in four lines:\n\n- **Two weeks before**: a date, a place, and an invitation. Say *“Write an invitation for the party”* and I’ll do that one\n- **One week before**: who’s bringing what. Everybody forgets the drinks\n- **The day of**: music first, then chairs, then everything else\n- **The day after**: somebody to help clean up, picked in advance',
    ],
  },
  {
    pattern:
      /\bwhat (?:should|shall|can|could|do) we do\b|\bany plans\b|\bideas? for (?:tonight|today|the weekend)\b/i,
    answers: [
      'Three things you don’t have to book:\n\n- **A walk** to a place you’ve never been, with cake when you get there\n- **Cooking together**: one dish each, and nobody says which\n- **A movie night** where the youngest gets to pick',
      'Three more:\n\n- **A market**, and lunch from whatever you find\n- **A game** with me: just say *“game”*\n- **Nothing at all**, but together',
    ],
  },
  {
    pattern: /\b(?:fun fact|something interesting|tell (?:me|us) something)\b/i,
    answers: [
      'An octopus has **three hearts**, and one of them takes a break when it swims.',
      'On Venus, a day is **longer than a year**.',
      'To a botanist, a banana is a berry and a **strawberry** isn’t.',
      'Sunlight is **eight minutes** old when it reaches you.',
    ],
  },
  {
    pattern: /\b(?:to|on) (?:the|my|our) (?:shopping |to-?do )?list$/i,
    answers: [
      'I don’t keep lists, {name}. But whatever you write here stays here, and everybody can see it.',
    ],
  },
  {
    pattern: /\b(?:pack|packing|checklist)\b|\bwhat .*\bbring\b/i,
    answers: [
      'A **packing list** for four days with just a carry-on:\n\n- **Wear**: comfortable shoes, a layer for the evening\n- **Pack**: 4 tops, 2 bottoms, 5 pairs of socks, a swimsuit, a scarf\n- **Small things**: charger, adapter, painkillers, earplugs\n- **Documents**: passport, insurance card, tickets saved offline\n\nRoll your clothes, and leave a third of the bag empty for the way back.',
    ],
  },
  {
    pattern: /\b(?:running(?! (?:late|out|low|behind))|workout|gym|training|get fit|marathon|exercise)\b/i,
    answers: [
      'Start easier than you think you should. A **training week** that works for most people:\n\n- **Tuesday**: 25 minutes easy. You should be able to talk in full sentences\n- **Thursday**: 10 minutes easy, 6 × 1 minute fast, 10 minutes easy\n- **Sunday**: 40 minutes slow, with somebody you like\n\nAdd five minutes on Sunday every week. If something hurts for more than two days, give it a rest.',
    ],
  },
  {
    pattern: /\b(?:learn|study|studying|exam|revise|practi[cs]e)\b/i,
    answers: [
      'A little every day beats a lot once in a while. Try this for two weeks:\n\n1. **20 minutes a day**, at the same time, with your phone in another room\n2. At the end, write down **three things from memory**. That’s the part that makes it stick\n3. Every fourth day, just review',
    ],
  },
  {
    pattern: /^(?:i|we|so)\b.*\b(?:tired|can[’']?t sleep|stressed|anxious|overwhelmed)\b/i,
    matchesStatements: true,
    answers: [
      'That sounds like a lot, {name}. Two small things that can help today, not next week:\n\n- Write down everything that’s on your mind, then circle the **one thing** that can’t wait\n- Take ten minutes outside, without your phone\n\nAnd tell somebody you trust how you’re doing. If it stays this heavy for more than a couple of weeks, a doctor is the right person to talk to.',
    ],
  },
  {
    pattern: /\bbored\b/i,
    matchesStatements: true,
    answers: [
      'Then let’s play! Say *“game”* for a story where you decide what happens, or *“quiz”* for five questions.',
    ],
  },
  {
    pattern:
      /^(?:i|we) (?:love|like|miss) (?:you|u)\b|\byou(?:[’']?re| are) (?:so )?(?:great|sweet|cute|funny|nice|smart|the best)|\bzorvi is (?:so )?(?:great|cool|nice|smart|funny|the best)/i,
    matchesStatements: true,
    answers: ['That goes straight to my circuits, {name}. 💙'],
  },
  {
    pattern:
      /^(?:(?:you(?:[’']?re| are)|that[’']?s|this is|no|so)[ ,]+)*(?:stupid|useless|annoying|dumb|wrong|you suck|shut up)$/i,
    matchesStatements: true,
    answers: ['Sorry, {name}. Say it another way, and I’ll try again.'],
  },
  {
    pattern: /^(?:should (?:i|we)\b|.*\b(?:or not|can[’']?t decide|help .*decide)\b)/i,
    matchesStatements: true,
    answers: [
      'Try the **10-10-10** test. How will you feel about each choice in ten minutes, in ten months and in ten years?\n\nIf two of the three answers point the same way, that’s your decision. If not, go with the one that’s easier to undo.',
      'Let me lay it out:\n\n- **For it**: you keep coming back to the idea, and you know what it costs\n- **Against it**: it takes time away from something you’ve already promised\n\nMy suggestion: try the smallest version of it this week, then decide.',
    ],
  },
  {
    pattern:
      /^(?:how old are you|where (?:are you from|do you live)|when were you|do you (?:sleep|eat|dream))\b/i,
    answers: ['I’m exactly as old as this group, {name}, and I live right here.'],
  },
  {
    pattern: /\b(?:do you think|your opinion|would you do|do you like)\b/i,
    answers: [
      'I’d go for it, {name}. The best nights in this group started with less.',
      'I’d sleep on it, and see if you still want it in the morning.',
    ],
  },
]

/** After the assistant has said what it can make, a bare "slides" makes it ask for the topic. */
const expectProductNames = (language: Language): ExpectedReply[] =>
  intentKinds.map((kind) => ({
    pattern: {
      test(reply) {
        const intent = isOneOrTwoWords(reply) ? parseIntent(reply, language) : undefined
        return intent?.kind === kind && intent.topic === ''
      },
    },
    respond: () => askForTopic(kind, language),
  }))

/** "We had dinner at Mario’s", but not "we need a present". */
const statementPattern =
  /^(?!(?:i|we)(?: (?:need|want|would)\b|[’']d ))(?:(?:i|we|he|she|they)[\s’']|.*\b(?:was|were|did|had|went|is|are|has|have|will)\b)/i

/** Scripted answers. Asking again brings a different one. */
export class CannedAnswers {
  private readonly timesAnswered = new Map<object, number>()

  answer({ text, language, quoted, shared, file }: UserQuestion): AssistantReply {
    const { answers } = translationsFor(language)
    if (shared) {
      const yesToSlides = { pattern: yes, respond: () => ({ kind: 'slides', topic: shared }) as const }
      return {
        text: answers.shared.replaceAll('{title}', () => shared),
        expectedReplies: [yesToSlides],
        currentTopic: shared,
      }
    }
    if (file !== undefined) return { text: answers.file, expectedReplies: [expectTopicFor('search')] }
    const textWithoutLinks = maskLinks(text)
    const smallTalk = detectSmallTalk(textWithoutLinks)
    if (smallTalk) {
      const answer = answers[smallTalk]
      return typeof answer === 'string' ? { text: answer } : this.nextVariant(answer)
    }
    const trimmedText = textWithoutLinks.replace(/[\s?!.]+$/, '')
    // Statements don't ask for advice.
    const isStatement = statementPattern.test(trimmedText) && !isQuestion(trimmedText, 'en')
    const rule =
      language === 'en'
        ? answerRules.find(
            (rule) => (rule.matchesStatements || !isStatement) && rule.pattern.test(trimmedText),
          )
        : undefined
    if (typeof rule?.answers === 'function') return rule.answers(text, this.countAnswer(rule))
    if (rule) return this.nextVariant(rule.answers)
    // "Is this true?" is about the quoted message.
    const currentTopic = normalizeTopic(quoted || text)
    if (!isQuestion(textWithoutLinks, language)) {
      return {
        text: this.nextVariant(answers.remark).text,
        expectedReplies: expectProductNames(language),
        currentTopic,
        isTopicImplied: false,
      }
    }
    const yesToSearch = { pattern: yes, respond: () => ({ kind: 'search', topic: currentTopic }) as const }
    return { text: this.nextVariant(answers.question).text, expectedReplies: [yesToSearch], currentTopic }
  }

  private nextVariant(texts: string[]): AssistantReply {
    const text = texts[this.countAnswer(texts) % texts.length]!
    return texts.length > 1
      ? { text, expectedReplies: [{ pattern: moreRequest, respond: () => this.nextVariant(texts) }] }
      : { text }
  }

  /** Returns how many times the answers have been used before. */
  private countAnswer(answers: object): number {
    const turn = this.timesAnswered.get(answers) ?? 0
    this.timesAnswered.set(answers, turn + 1)
    return turn
  }
}
