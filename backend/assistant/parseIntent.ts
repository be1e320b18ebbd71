import { detectSmallTalk } from './languages/detectSmallTalk'
import { type IntentGrammar, intentGrammars } from './languages/intentGrammars'
import type { Language } from './languages/translations'
import { yes } from './languages/yesNo'

const productKinds = ['slides', 'film', 'research', 'picture'] as const
export const intentKinds = [...productKinds, 'search'] as const

export type ProductKind = (typeof productKinds)[number]

/** A user's request to make something or to look something up. */
export interface Intent {
  kind: (typeof intentKinds)[number]
  /** Empty if the user didn't name one. */
  topic: string
  /** The user may mean something else, so the assistant asks before it spends credits. */
  isGuess?: boolean | undefined
}

/** "Make a birthday video for Chloe" */
const makeForPurposeTemplate = '{makeVerb}{determiner}*({adjectives}{noun}{purpose}.+)'
/** "We need slides for school". Not used for images, because "a picture for my passport" exists already. */
const needForPurposeTemplate = '{wantPhrase}{determiner}*{adjectives}{noun}{purpose}.+'
/**
 * Sentences that are requests, by what comes last. Placeholders in braces stand for words of a language, see
 * `compileTemplate`. The capturing group is the topic.
 */
const sentenceTemplates = {
  topic: [
    // "Make us slides about Rome", "make a 10 page presentation for school about volcanoes"
    '{makeVerb}{determiner}*{adjectives}{noun}{aboutTopic}',
    makeForPurposeTemplate,
    // "We need a deck about Rome"
    '{wantPhrase}{determiner}*{noun}{aboutTopic}',
    needForPurposeTemplate,
    // "Draw me a cat"
    '{verb}(?:$|{objectStart}(?:{determiner}(?={determiner}))*(.+))',
  ],
  // "帮我做一个关于火山的幻灯片", "画一只猫"
  noun: ['{makeVerb}(?:(?:{determiner}|{preposition})+(.*?))?的?{noun}$', '{verb}(?:$|{objectStart}(.+))'],
  // "火山についてのスライドを作って", "고양이 그려줘"
  verb: [
    '{notStatement}{topic}{preposition}?{noun}{preposition}?{makeVerb}$',
    '{notStatement}{topic}{preposition}?{verb}$',
  ],
}
/** "Show me a picture of the baby", which may exist already. */
const showThingTemplate = '{showVerb}{determiner}*{noun}{aboutTopic}'
/** "Slides about Rome", "a picture of us", but not "thanks, the picture of us is great" */
const bareThingTemplate = '{article}?{noun}(?:$|{ofOrAbout}{notStatement}(.+))'

/** Letters of languages with spaces between words. */
const latinLetter = '[a-z\\d\\u00c0-\\u024f\\u0300-\\u036f\\u1e00-\\u1eff]'
const punctuationMark = '[\\s,:;…"\'’“”«»()¡¿、，-]'
/** Always matches all punctuation marks, to avoid catastrophic backtracking. */
const punctuationRun = `${punctuationMark}*(?!${punctuationMark})`
const forPrepositions = 'for|para|pr[ao]s?|pour|für|untuk|cho'
const optionalRecipient = `(?:(?:${forPrepositions})\\s.+?\\s)?`

/** Matches one of the words as a whole, with the spaces and punctuation after it. */
const anyWordOf = (words = '(?!)') =>
  `(?:(?:${words})(?!(?<=${latinLetter})${latinLetter}|[.!?])${punctuationRun})`

const patternCache = new Map<string, RegExp>()

/** Replaces the placeholders of a template with the words of a language. */
function compileTemplate(template: string, language: Language, kind: Intent['kind']): RegExp {
  const key = `${language} ${kind} ${template}`
  const cachedPattern = patternCache.get(key)
  if (cachedPattern) return cachedPattern
  const {
    makeVerbs,
    wantPhrases,
    showVerbs,
    determiners,
    nounsByKind,
    aboutPrepositions,
    verbsByKind,
    objectStarts,
    statementWords,
  }: IntentGrammar = intentGrammars[language]
  // Rejects statements like "research in the U.S. shows…", but not "draw my dog. He is brown".
  const notStatement = statementWords
    ? `(?!(?:[^.!?]|(?<=(?<!\\p{L})\\p{L})[.!?])*?(?<!${latinLetter})(?:${statementWords})(?!${latinLetter}))`
    : ''
  const replacements: Record<string, string> = {
    makeVerb: anyWordOf(makeVerbs),
    wantPhrase: anyWordOf(wantPhrases),
    showVerb: anyWordOf(showVerbs),
    determiner: anyWordOf(determiners),
    preposition: anyWordOf(aboutPrepositions),
    noun: anyWordOf(kind === 'search' ? undefined : nounsByKind[kind]),
    verb: anyWordOf(verbsByKind[kind]),
    adjectives: `(?:(?<=${anyWordOf(determiners)})(?:[^\\s,.!?]+\\s+){1,2}?)??`,
    aboutTopic: `(?:$|${optionalRecipient}${anyWordOf(aboutPrepositions)}(.+))`,
    purpose: `(?:${forPrepositions})(?!${latinLetter})`,
    article: anyWordOf('an?'),
    ofOrAbout: optionalRecipient + anyWordOf('about(?: sa)?|of|sobre|sur|über|tentang|tungkol sa|về|เรื่อง'),
    // Searches are free, so statements don't matter.
    notStatement: kind === 'search' ? '' : notStatement,
    objectStart:
      kind === 'search'
        ? ''
        : objectStarts
          ? `(?=${anyWordOf(objectStarts)})`
          : `(?:(?=${anyWordOf(determiners)})|${notStatement})`,
    // Keeps the closing bracket of "화산 (fail)".
    topic: `(|.*?(?!${punctuationMark}).\\)?)${punctuationRun}`,
  }
  const source = template.replace(/\{(\w{2,})\}/g, (_, name) => replacements[name]!)
  const pattern = new RegExp(`^${punctuationRun}${source}`, 'isu')
  patternCache.set(key, pattern)
  return pattern
}

const patternsByLanguage = (sourceFor: (grammar: IntentGrammar) => string) =>
  Object.fromEntries(
    Object.entries(intentGrammars).map(([language, grammar]) => [
      language,
      new RegExp(sourceFor(grammar), 'isu'),
    ]),
  ) as Record<Language, RegExp>

const openerPatterns = patternsByLanguage(
  ({ politeOpeners }) =>
    `^${punctuationRun}(?:(?:${politeOpeners})[.!。！]*(?!${latinLetter}|[.!?])${punctuationRun})*`,
)
const ambiguityPatterns = patternsByLanguage(
  ({ ambiguousPhrases = '(?!)' }) => `(?<!${latinLetter})(?:${ambiguousPhrases})(?!${latinLetter})`,
)

/** German questions end with the verb: "Kannst du eine Eule zeichnen?" */
const germanVerbAtEnd = /^(?:kannst|könntest|würdest|magst) du (.+?) (\p{L}+e)n\P{L}*$/iu

/** "Lovely! Now draw a cat" */
const textBeforeNow =
  /^.{1,40}[,.!…！，。]\s*(?=(?:now|ahora|agora|maintenant|jetzt|sekarang|ngayon|bây giờ)(?!\p{L})|现在|次は|이제)/iu

/** Polite phrases and deadlines at the end of a request. */
const closingPhrases = [
  'please|thanks|instead|(?:for|by|until|on) (?:\\w+day|tomorrow|school|class|work|me|us)',
  'por favor|porfa|para (?:la (?:escuela|clase)|mañana|el (?:lunes|martes|miércoles|jueves|viernes)|nosotr[oa]s|mí)',
  'pfv?|aí|(?:pra|para) (?:a (?:escola|aula|faculdade)|escola|faculdade|amanhã|mim|nós|gente|segunda|terça|quarta|quinta|sexta)',
  "s[’']il (?:te|vous) pla[iî]t|stp|svp|merci|pour (?:l[’']école|le (?:collège|lycée|cours)|la fac|nous|moi|demain|lundi|mardi|mercredi|jeudi|vendredi)",
  'bitte|für (?:die (?:schule|uni)|ein referat|uns|mich|morgen|(?:mon|diens|donners|frei|sams|sonn)tag|mittwoch)|(?:he)?raus',
  // "Bisa gambar gak?" asks whether it can draw.
  'tolong|dong|donk|ya|yuk|deh|plis|(?:boleh )?tak|(?:untuk|buat) (?:(?:(?:tugas|presentation) )?(?:sekolah|kuliah|kelas)|tugas|presentation|esok|besok|aku|kami|kita)|(?:n?gg?ak?|kan|juga)(?<=bisa .*)|(?:apa )?aja',
  'para (?:sa )?(?:school|klase|project|bukas|amin|akin|\\w+day)',
  // But not in "chuyến đi", a trip.
  'nhé|nha|ạ|với|(?<!chuyến |đang )đi|được (?:không|ko)|không(?=\\?)|(?:giúp|cho|hộ) (?:(?:(?:tụi|bọn|chúng|nhóm) )?mình|em|tui)|giùm|dùm',
  '谢谢',
].join('|')
const closingPattern = new RegExp(
  [
    `(?<!\\s)(?:[\\s,，]+(?:${closingPhrases}))*[\\s.?!…。？！"”»」]*$`,
    '(?<![\\s?!.])(?:(?:ให้)?(?:(?:พวก)?เรา|ฉัน|ผม|หนู|ดู)?หน่อย(?:สิ|ดิ|น้า)?|(?:ต้อง)?ส่งพรุ่งนี้|พรุ่งนี้(?:ต้อง)?ส่ง|ให้ที|ได้(?:ไหม|มั้ย)|(?<!ช)นะ|ครับ|คับ|ค่ะ|คะ|(?<!เ)จ้า|[\\s?!.])+$',
    'くれない[?？]\\P{L}*$',
    '(?:(?:好|行|可以)?吗|好不好|呗|(?<![酒网])吧|的(?<=，关于.+))\\P{L}*$',
  ].join('|'),
  'iu',
)

/** Text that doesn't name a topic: "draw something", "みんなのためにスライド作って", "우리한테 슬라이드 만들어 줘". */
const placeholderTopic =
  /^(?:(?:something|anything)(?: for (?:us|me))?|(?:(?:私|僕|俺)(?:たち)?|みんな)のため|(?:우리|저희|나|저)(?:한테|에게|를 위해))$/i
/** Not a topic for slides, as in "우리 슬라이드 만들어 줘" ("make us slides"). Images and videos may show the users. */
const groupPronoun = /^(?:私たち|僕たち|みんな|우리|저희)$/

/**
 * Only recognizes a request if the whole text matches a sentence template, after any polite phrases. Users mention
 * slides and videos in conversation, too.
 */
export function parseIntent(text: string, language: Language): Intent | undefined {
  const textAfterNow = text.replace(textBeforeNow, '')
  const intentAfterNow = textAfterNow === text ? undefined : parseIntent(textAfterNow, language)
  if (intentAfterNow) return intentAfterNow
  const { sentenceEnd = 'topic' } = intentGrammars[language]
  const sentence = text.replace(germanVerbAtEnd, '$2 $1').replace(closingPattern, '')
  const request = sentence.replace(openerPatterns[language], '')
  const hasQuestionMark = /[?？]/.test(text)
  for (const template of [
    ...sentenceTemplates[sentenceEnd],
    showThingTemplate,
    ...(hasQuestionMark ? [] : [bareThingTemplate]),
  ]) {
    for (const kind of intentKinds) {
      const isTextProduct = kind === 'slides' || kind === 'research'
      if (template === needForPurposeTemplate && !isTextProduct) continue
      const match = compileTemplate(template, language, kind).exec(
        template === bareThingTemplate ? sentence : request,
      )
      if (!match) continue
      // The assistant has its own answers to "tell me about yourself" and "tell me about credits".
      if (kind === 'search' && ['able', 'cost'].includes(detectSmallTalk(text, true) ?? '')) return undefined
      // "Tạo ảnh có tốn điểm không?" asks what an image costs.
      if (kind !== 'search' && hasQuestionMark && detectSmallTalk(text) === 'cost') return undefined
      const topicText = match.slice(1).find(Boolean) ?? ''
      // In "いいですね、スライドを作って", the text before the request is just a yes. But "Draw Jo" names a person,
      // although "jo" is a yes in German.
      const isOnlyPurpose =
        (template === makeForPurposeTemplate && isTextProduct) || placeholderTopic.test(topicText)
      const hasNoTopic =
        isOnlyPurpose ||
        (sentenceEnd === 'verb' && yes.test(topicText)) ||
        (kind === 'slides' && groupPronoun.test(topicText))
      const topic = hasNoTopic ? '' : topicText
      const isGuess = template === showThingTemplate || ambiguityPatterns[language].test(text)
      return { kind, topic, ...(isGuess && { isGuess }) }
    }
  }
  return undefined
}
