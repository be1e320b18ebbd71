import { type Orders, orders } from './languages/orders'
import { smallTalkIn } from './languages/smallTalk'
import type { Language } from './languages/speech'
import { yes } from './languages/yes'

const products = ['slides', 'film', 'research', 'picture'] as const
export const kinds = [...products, 'search'] as const

export type ProductKind = (typeof products)[number]

/** What somebody wants to have made, or looked up. */
export interface Wish {
  kind: (typeof kinds)[number]
  /** Empty when they don't say. */
  topic: string
  /** They may mean something else: it asks before it costs them anything. */
  isGuess?: boolean | undefined
}

/** "Make a birthday video for Chloe" */
const forSomething = '{making}{some}*({adjectives}{thing}{purpose}.+)'
/** "We need slides for school", but a picture for a passport is there already. */
const neededFor = '{wants}{some}*{adjectives}{thing}{purpose}.+'
/** How people order: in braces stand such words of their language, in brackets what it is to be about. */
const shapes = {
  first: [
    // "Make us slides about Rome", "make a 10 page presentation for school about volcanoes"
    '{making}{some}*{adjectives}{thing}{about}',
    forSomething,
    // "We need a deck about Rome"
    '{wants}{some}*{thing}{about}',
    neededFor,
    // "Draw me a cat"
    '{deed}(?:$|{object}(?:{some}(?={some}))*(.+))',
  ],
  // "帮我做一个关于火山的幻灯片", "画一只猫"
  thing: ['{making}(?:(?:{some}|{links})+(.*?))?的?{thing}$', '{deed}(?:$|{object}(.+))'],
  // "火山についてのスライドを作って", "고양이 그려줘"
  deed: ['{untold}{topic}{links}?{thing}{links}?{making}$', '{untold}{topic}{links}?{deed}$'],
}
/** "Show me a picture of the baby": there may be one. */
const shown = '{shows}{some}*{thing}{about}'
/** "Slides about Rome", "a picture of us", but not "thanks, the picture of us is great" */
const named = '{article}?{thing}(?:$|{subject}{untold}(.+))'

/** Where words are written apart. */
const letter = '[a-z\\d\\u00c0-\\u024f\\u0300-\\u036f\\u1e00-\\u1eff]'
const mark = '[\\s,:;…"\'’“”«»()¡¿、，-]'
/** All of them: it can be read in one way only. */
const gap = `${mark}*(?!${mark})`
const purposes = 'for|para|pr[ao]s?|pour|für|untuk|cho'
const forSomebody = `(?:(?:${purposes})\\s.+?\\s)?`

/** One of these words, whole, and the gap behind it. */
const oneOf = (words = '(?!)') => `(?:(?:${words})(?!(?<=${letter})${letter}|[.!?])${gap})`

const patterns = new Map<string, RegExp>()

/** The shape in the words of a language. */
function wordsFor(shape: string, language: Language, kind: Wish['kind']): RegExp {
  const key = `${language} ${kind} ${shape}`
  const known = patterns.get(key)
  if (known) return known
  const { making, wants, shows, some, things, links, deeds, objects, tells }: Orders = orders[language]
  // "Draw my dog. He is brown", but "research in the U.S. shows…"
  const untold = tells
    ? `(?!(?:[^.!?]|(?<=(?<!\\p{L})\\p{L})[.!?])*?(?<!${letter})(?:${tells})(?!${letter}))`
    : ''
  const parts: Record<string, string> = {
    making: oneOf(making),
    wants: oneOf(wants),
    shows: oneOf(shows),
    some: oneOf(some),
    links: oneOf(links),
    thing: oneOf(kind === 'search' ? undefined : things[kind]),
    deed: oneOf(deeds[kind]),
    adjectives: `(?:(?<=${oneOf(some)})(?:[^\\s,.!?]+\\s+){1,2}?)??`,
    about: `(?:$|${forSomebody}${oneOf(links)}(.+))`,
    purpose: `(?:${purposes})(?!${letter})`,
    article: oneOf('an?'),
    subject: forSomebody + oneOf('about(?: sa)?|of|sobre|sur|über|tentang|tungkol sa|về|เรื่อง'),
    // To look something up is free.
    untold: kind === 'search' ? '' : untold,
    object: kind === 'search' ? '' : objects ? `(?=${oneOf(objects)})` : `(?:(?=${oneOf(some)})|${untold})`,
    // "화산 (fail)" keeps its bracket.
    topic: `(|.*?(?!${mark}).\\)?)${gap}`,
  }
  const source = shape.replace(/\{(\w{2,})\}/g, (_, name) => parts[name]!)
  const pattern = new RegExp(`^${gap}${source}`, 'isu')
  patterns.set(key, pattern)
  return pattern
}

const patternsOf = (patternOf: (words: Orders) => string) =>
  Object.fromEntries(
    Object.entries(orders).map(([language, words]) => [language, new RegExp(patternOf(words), 'isu')]),
  ) as Record<Language, RegExp>

const openings = patternsOf(({ openers }) => `^${gap}(?:(?:${openers})[.!。！]*(?!${letter}|[.!?])${gap})*`)
const doubts = patternsOf(({ doubts = '(?!)' }) => `(?<!${letter})(?:${doubts})(?!${letter})`)

/** German puts the deed last when it asks: "Kannst du eine Eule zeichnen?" */
const inGerman = /^(?:kannst|könntest|würdest|magst) du (.+?) (\p{L}+e)n\P{L}*$/iu

/** "Lovely! Now draw a cat" */
const beforeNow =
  /^.{1,40}[,.!…！，。]\s*(?=(?:now|ahora|agora|maintenant|jetzt|sekarang|ngayon|bây giờ)(?!\p{L})|现在|次は|이제)/iu

/** What is said out of politeness, and for when, at the end. */
const lastWords = [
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
const afterwards = new RegExp(
  [
    `(?<!\\s)(?:[\\s,，]+(?:${lastWords}))*[\\s.?!…。？！"”»」]*$`,
    '(?<![\\s?!.])(?:(?:ให้)?(?:(?:พวก)?เรา|ฉัน|ผม|หนู|ดู)?หน่อย(?:สิ|ดิ|น้า)?|(?:ต้อง)?ส่งพรุ่งนี้|พรุ่งนี้(?:ต้อง)?ส่ง|ให้ที|ได้(?:ไหม|มั้ย)|(?<!ช)นะ|ครับ|คับ|ค่ะ|คะ|(?<!เ)จ้า|[\\s?!.])+$',
    'くれない[?？]\\P{L}*$',
    '(?:(?:好|行|可以)?吗|好不好|呗|(?<![酒网])吧|的(?<=，关于.+))\\P{L}*$',
  ].join('|'),
  'iu',
)

/** "Draw something", "みんなのためにスライド作って", "우리한테 슬라이드 만들어 줘": they don't say what about. */
const forUs =
  /^(?:(?:something|anything)(?: for (?:us|me))?|(?:(?:私|僕|俺)(?:たち)?|みんな)のため|(?:우리|저희|나|저)(?:한테|에게|를 위해))$/i
/** "우리 슬라이드 만들어 줘": a picture or video may be of them. */
const us = /^(?:私たち|僕たち|みんな|우리|저희)$/

/**
 * What somebody orders: a whole sentence in one of these shapes, with nothing before it but politeness and requests.
 * Whatever else is said is told in passing.
 */
export function wishIn(text: string, language: Language): Wish | undefined {
  const rest = text.replace(beforeNow, '')
  const wishNow = rest === text ? undefined : wishIn(rest, language)
  if (wishNow) return wishNow
  const { last = 'first' } = orders[language]
  const said = text.replace(inGerman, '$2 $1').replace(afterwards, '')
  const asked = said.replace(openings[language], '')
  const isAsked = /[?？]/.test(text)
  for (const shape of [...shapes[last], shown, ...(isAsked ? [] : [named])]) {
    for (const kind of kinds) {
      const isText = kind === 'slides' || kind === 'research'
      if (shape === neededFor && !isText) continue
      const found = wordsFor(shape, language, kind).exec(shape === named ? said : asked)
      if (!found) continue
      // "Tell me about yourself", or "about credits": it knows that.
      if (kind === 'search' && ['able', 'cost'].includes(smallTalkIn(text, true) ?? '')) return undefined
      // "Tạo ảnh có tốn điểm không?" asks what an image costs.
      if (kind !== 'search' && isAsked && smallTalkIn(text) === 'cost') return undefined
      const about = found.slice(1).find(Boolean) ?? ''
      // "いいですね、スライドを作って" only says yes, but "draw Jo" names somebody.
      // "Make slides for my class" doesn't say what about, nor does "slides for us".
      const isOnlyPurpose = (shape === forSomething && isText) || forUs.test(about)
      const isMissing =
        isOnlyPurpose || (last === 'deed' && yes.test(about)) || (kind === 'slides' && us.test(about))
      const topic = isMissing ? '' : about
      const isGuess = shape === shown || doubts[language].test(text)
      return { kind, topic, ...(isGuess && { isGuess }) }
    }
  }
  return undefined
}
