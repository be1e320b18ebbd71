import { detectSmallTalk } from './languages/detectSmallTalk'
import { type IntentGrammar, intentGrammars } from './languages/intentGrammars'
import type { Language } from './languages/translations'
import { yes } from './languages/yesNo'

const productKinds = ['slides', 'film', 'research', 'picture'] as const
export const intentKinds = [...productKinds, 'search'] as const

export type ProductKind = (typeof productKinds)[number]

/** What somebody wants to have made, or looked up. */
export interface Intent {
  kind: (typeof intentKinds)[number]
  /** Empty when they don't say. */
  topic: string
  /** They may mean something else: it asks before it costs them anything. */
  isGuess?: boolean | undefined
}

/** "Make a birthday video for Chloe" */
const makeForPurposeTemplate = '{making}{some}*({adjectives}{thing}{purpose}.+)'
/** "We need slides for school", but a picture for a passport is there already. */
const needForPurposeTemplate = '{wants}{some}*{adjectives}{thing}{purpose}.+'
/** How people order: in braces stand such words of their language, in brackets what it is to be about. */
const sentenceTemplates = {
  first: [
    // "Make us slides about Rome", "make a 10 page presentation for school about volcanoes"
    '{making}{some}*{adjectives}{thing}{about}',
    makeForPurposeTemplate,
    // "We need a deck about Rome"
    '{wants}{some}*{thing}{about}',
    needForPurposeTemplate,
    // "Draw me a cat"
    '{deed}(?:$|{object}(?:{some}(?={some}))*(.+))',
  ],
  // "帮我做一个关于火山的幻灯片", "画一只猫"
  thing: ['{making}(?:(?:{some}|{links})+(.*?))?的?{thing}$', '{deed}(?:$|{object}(.+))'],
  // "火山についてのスライドを作って", "고양이 그려줘"
  deed: ['{untold}{topic}{links}?{thing}{links}?{making}$', '{untold}{topic}{links}?{deed}$'],
}
/** "Show me a picture of the baby": there may be one. */
const showThingTemplate = '{shows}{some}*{thing}{about}'
/** "Slides about Rome", "a picture of us", but not "thanks, the picture of us is great" */
const bareThingTemplate = '{article}?{thing}(?:$|{subject}{untold}(.+))'

/** Where words are written apart. */
const latinLetter = '[a-z\\d\\u00c0-\\u024f\\u0300-\\u036f\\u1e00-\\u1eff]'
const punctuationMark = '[\\s,:;…"\'’“”«»()¡¿、，-]'
/** All of them: it can be read in one way only. */
const punctuationRun = `${punctuationMark}*(?!${punctuationMark})`
const forPrepositions = 'for|para|pr[ao]s?|pour|für|untuk|cho'
const optionalRecipient = `(?:(?:${forPrepositions})\\s.+?\\s)?`

/** One of these words, whole, and the gap behind it. */
const anyWordOf = (words = '(?!)') =>
  `(?:(?:${words})(?!(?<=${latinLetter})${latinLetter}|[.!?])${punctuationRun})`

const patternCache = new Map<string, RegExp>()

/** The shape in the words of a language. */
function compileTemplate(shape: string, language: Language, kind: Intent['kind']): RegExp {
  const key = `${language} ${kind} ${shape}`
  const known = patternCache.get(key)
  if (known) return known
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
  // "Draw my dog. He is brown", but "research in the U.S. shows…"
  const untold = statementWords
    ? `(?!(?:[^.!?]|(?<=(?<!\\p{L})\\p{L})[.!?])*?(?<!${latinLetter})(?:${statementWords})(?!${latinLetter}))`
    : ''
  const parts: Record<string, string> = {
    making: anyWordOf(makeVerbs),
    wants: anyWordOf(wantPhrases),
    shows: anyWordOf(showVerbs),
    some: anyWordOf(determiners),
    links: anyWordOf(aboutPrepositions),
    thing: anyWordOf(kind === 'search' ? undefined : nounsByKind[kind]),
    deed: anyWordOf(verbsByKind[kind]),
    adjectives: `(?:(?<=${anyWordOf(determiners)})(?:[^\\s,.!?]+\\s+){1,2}?)??`,
    about: `(?:$|${optionalRecipient}${anyWordOf(aboutPrepositions)}(.+))`,
    purpose: `(?:${forPrepositions})(?!${latinLetter})`,
    article: anyWordOf('an?'),
    subject: optionalRecipient + anyWordOf('about(?: sa)?|of|sobre|sur|über|tentang|tungkol sa|về|เรื่อง'),
    // To look something up is free.
    untold: kind === 'search' ? '' : untold,
    object:
      kind === 'search'
        ? ''
        : objectStarts
          ? `(?=${anyWordOf(objectStarts)})`
          : `(?:(?=${anyWordOf(determiners)})|${untold})`,
    // "화산 (fail)" keeps its bracket.
    topic: `(|.*?(?!${punctuationMark}).\\)?)${punctuationRun}`,
  }
  const source = shape.replace(/\{(\w{2,})\}/g, (_, name) => parts[name]!)
  const pattern = new RegExp(`^${punctuationRun}${source}`, 'isu')
  patternCache.set(key, pattern)
  return pattern
}

const patternsByLanguage = (patternOf: (words: IntentGrammar) => string) =>
  Object.fromEntries(
    Object.entries(intentGrammars).map(([language, words]) => [
      language,
      new RegExp(patternOf(words), 'isu'),
    ]),
  ) as Record<Language, RegExp>

const openerPatterns = patternsByLanguage(
  ({ politeOpeners }) =>
    `^${punctuationRun}(?:(?:${politeOpeners})[.!。！]*(?!${latinLetter}|[.!?])${punctuationRun})*`,
)
const ambiguityPatterns = patternsByLanguage(
  ({ ambiguousPhrases = '(?!)' }) => `(?<!${latinLetter})(?:${ambiguousPhrases})(?!${latinLetter})`,
)

/** German puts the deed last when it asks: "Kannst du eine Eule zeichnen?" */
const germanVerbAtEnd = /^(?:kannst|könntest|würdest|magst) du (.+?) (\p{L}+e)n\P{L}*$/iu

/** "Lovely! Now draw a cat" */
const textBeforeNow =
  /^.{1,40}[,.!…！，。]\s*(?=(?:now|ahora|agora|maintenant|jetzt|sekarang|ngayon|bây giờ)(?!\p{L})|现在|次は|이제)/iu

/** What is said out of politeness, and for when, at the end. */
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

/** "Draw something", "みんなのためにスライド作って", "우리한테 슬라이드 만들어 줘": they don't say what about. */
const placeholderTopic =
  /^(?:(?:something|anything)(?: for (?:us|me))?|(?:(?:私|僕|俺)(?:たち)?|みんな)のため|(?:우리|저희|나|저)(?:한테|에게|를 위해))$/i
/** "우리 슬라이드 만들어 줘": a picture or video may be of them. */
const groupPronoun = /^(?:私たち|僕たち|みんな|우리|저희)$/

/**
 * What somebody orders: a whole sentence in one of these shapes, with nothing before it but politeness and requests.
 * Whatever else is said is told in passing.
 */
export function parseIntent(text: string, language: Language): Intent | undefined {
  const rest = text.replace(textBeforeNow, '')
  const wishNow = rest === text ? undefined : parseIntent(rest, language)
  if (wishNow) return wishNow
  const { sentenceEnd = 'first' } = intentGrammars[language]
  const said = text.replace(germanVerbAtEnd, '$2 $1').replace(closingPattern, '')
  const asked = said.replace(openerPatterns[language], '')
  const isAsked = /[?？]/.test(text)
  for (const shape of [
    ...sentenceTemplates[sentenceEnd],
    showThingTemplate,
    ...(isAsked ? [] : [bareThingTemplate]),
  ]) {
    for (const kind of intentKinds) {
      const isText = kind === 'slides' || kind === 'research'
      if (shape === needForPurposeTemplate && !isText) continue
      const found = compileTemplate(shape, language, kind).exec(shape === bareThingTemplate ? said : asked)
      if (!found) continue
      // "Tell me about yourself", or "about credits": it knows that.
      if (kind === 'search' && ['able', 'cost'].includes(detectSmallTalk(text, true) ?? '')) return undefined
      // "Tạo ảnh có tốn điểm không?" asks what an image costs.
      if (kind !== 'search' && isAsked && detectSmallTalk(text) === 'cost') return undefined
      const about = found.slice(1).find(Boolean) ?? ''
      // "いいですね、スライドを作って" only says yes, but "draw Jo" names somebody.
      // "Make slides for my class" doesn't say what about, nor does "slides for us".
      const isOnlyPurpose = (shape === makeForPurposeTemplate && isText) || placeholderTopic.test(about)
      const isMissing =
        isOnlyPurpose ||
        (sentenceEnd === 'deed' && yes.test(about)) ||
        (kind === 'slides' && groupPronoun.test(about))
      const topic = isMissing ? '' : about
      const isGuess = shape === showThingTemplate || ambiguityPatterns[language].test(text)
      return { kind, topic, ...(isGuess && { isGuess }) }
    }
  }
  return undefined
}
