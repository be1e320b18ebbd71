import { type Orders, orders } from './languages/orders'
import { smallTalkIn } from './languages/smallTalk'
import type { Language } from './languages/speech'
import { no } from './languages/yes'

const products = ['slides', 'film', 'research', 'picture'] as const
const kinds = [...products, 'search'] as const

export type ProductKind = (typeof products)[number]

/** What somebody wants to have made, or looked up. */
export interface Wish {
  kind: (typeof kinds)[number]
  /** Empty when they don't say. */
  topic: string
}

/** Where words are written apart. */
const letter = '[a-z\\d\\u00c0-\\u024f\\u0300-\\u036f\\u1e00-\\u1eff]'
const mark = '[\\s,:;…"\'’“”«»()¡¿、，-]'
const gap = `${mark}*`

const patterns = new Map<string, RegExp>()
function pattern(source: string): RegExp {
  const known = patterns.get(source) ?? new RegExp(source, 'is')
  patterns.set(source, known)
  return known
}

const never = '(?!)'

/** The rest of a text that begins with one of these words. */
function after(words = never, text: string): string | undefined {
  const found = pattern(`^(?:${words})(?!${letter}|[.!?])${gap}`).exec(text)
  return found ? text.slice(found[0].length) : undefined
}

const begins = (words: string | undefined, text: string) => after(words, text) !== undefined

function afterAll(words: string | undefined, text: string): string {
  const rest = after(words, text)
  return rest === undefined ? text : afterAll(words, rest)
}

/** What stands before one of these words at the end of a text. Each gap is tried once, not from each of its marks. */
const before = (words: string, text: string) => {
  const found = pattern(`(?<!${mark})${gap}(?:${words})${gap}$`).exec(text)
  return found ? text.slice(0, found.index) : undefined
}

export const has = (words = never, text: string) =>
  pattern(`(?<!${letter})(?:${words})(?!${letter})`).test(text)

/** The first kind for whose words there is a topic, be it an empty one. */
function firstOf(
  lists: Partial<Record<Wish['kind'], string>>,
  topicWith: (words: string, kind: Wish['kind']) => string | undefined,
): Wish | undefined {
  for (const kind of kinds) {
    const topic = lists[kind] && topicWith(lists[kind], kind)
    if (topic !== undefined) return { kind, topic }
  }
  return undefined
}

/** For whom it is: "a presentation for school about volcanoes", "a birthday video for Chloe". */
const purposes = 'for|para|pra|pour|für|untuk|cho'

/** "A really short film about the sea". Undefined where anything else follows: "a video card". */
function thingIn(text: string, { some, things, links }: Orders, isMade = false): Wish | undefined {
  const phrase = afterAll(some, text)
  const mostAdjectives = isMade && phrase !== text ? 2 : 0
  const about = pattern(`^(?:(?:${purposes})\\s.+?\\s)?(?:${links})(?!${letter})${gap}(.+)`)
  for (let count = 0; count <= mostAdjectives; count++) {
    const beginning = phrase.replace(pattern(`^(?:[^\\s,.!?]+\\s+){${count}}`), '')
    const wish = firstOf(things, (words) => {
      const rest = after(words, beginning)
      if (!rest) return rest
      return about.exec(rest)?.[1] ?? (isMade && begins(purposes, rest) ? phrase : undefined)
    })
    if (wish) return wish
  }
  return undefined
}

/** "Draw a lighthouse" */
const deedIn = (text: string, { deeds, objects, some, tells }: Orders) =>
  firstOf(deeds, (words, kind) => {
    const object = after(words, text)
    if (!object) return object
    // "Draw my dog. He is brown", but "research in the U.S. shows…"
    const [sentence = ''] = object.split(/(?<!(?<!\p{L})\p{L})[.!?]/u)
    const isOrder = objects ? begins(objects, object) : begins(some, object) || !has(tells, sentence)
    // To look something up is free.
    return isOrder || kind === 'search' ? withoutPersons(object, some) : undefined
  })

/** "Me a sheep" */
function withoutPersons(object: string, some: string | undefined): string {
  const rest = after(some, object)
  return rest && begins(some, rest) ? withoutPersons(rest, some) : object
}

const anyOne = 'an?|some|una?|uma?|une|des|eine?[mnr]?'

/** "Give me another movie" asks for one to watch, "give me a video" for one to be made. */
const watched = 'film|movie|película|corto|filme|curta'

/** "Show me a picture of a cat". One of the baby, and any film, there may be already: to make it would cost. */
function thingShown(text: string, row: Orders): Wish | undefined {
  const wish = thingIn(text, row)
  if (!wish?.topic) return has(watched, text) ? undefined : wish
  const isNew = wish.kind === 'picture' ? begins(anyOne, wish.topic) : wish.kind !== 'film'
  return isNew ? wish : undefined
}

/** In Chinese the thing stands behind what it is about. */
function thingLast(text: string, { some, things, links }: Orders): Wish | undefined {
  const phrase = afterAll(`${some}|${links}`, text)
  return firstOf(things, (words) => {
    const about = before(`的?(?:${words})`, phrase)
    return about && phrase === text ? undefined : about
  })
}

/** In Japanese and Korean the deed ends the sentence. */
function deedLast(text: string, { making, things, links, deeds }: Orders): Wish | undefined {
  const about = (words: string, phrase: string) => before(`(?:(?:${links})${gap})?(?:${words})`, phrase)
  const made = about(making, text)
  return (
    (made && firstOf(things, (words) => about(words, made))) || firstOf(deeds, (words) => about(words, text))
  )
}

/** Of a thing that is named without a deed: "a picture of us". */
const articles = 'an?'
const subjects = 'about|of|sobre|sur|über|tentang|tungkol sa|về|เรื่อง'

/** German puts the deed last when it asks: "Kannst du eine Eule zeichnen?" */
const inGerman = /^(?:kannst|könntest|würdest|magst) du (.+?) (\p{L}+e)n\P{L}*$/iu

/** "Lovely! Now draw a cat" */
const beforeNow =
  /^.{1,40}[,.!…！，。]\s*(?=(?:now|ahora|agora|maintenant|jetzt|sekarang|ngayon|bây giờ)(?!\p{L})|现在|次は|이제)/iu

/**
 * What somebody orders: the deed stands in its place, with nothing before it but politeness and requests. Whatever else
 * is said is told in passing. Whoever `isAsked` what to make wants a movie made, too.
 */
export function wishIn(text: string, language: Language, isAsked = false): Wish | undefined {
  const rest = text.replace(beforeNow, '')
  const wishNow = rest === text ? undefined : wishIn(rest, language, isAsked)
  if (wishNow) return wishNow
  const row = orders[language]
  const said = text
    .replace(inGerman, '$2 $1')
    .replace(pattern(`^${gap}`), '')
    .replace(afterwards, '')
  const asked = afterAll(`(?:${row.openers})[.!。！]*`, said)
  const made = after(row.making, asked)
  const wanted = after(row.wants, asked)
  const shown = after(row.shows, asked)
  // "Make slides about owls", "I need slides about owls", "draw an owl"
  const wish =
    row.last === 'deed'
      ? deedLast(asked, row)
      : (made && (row.last === 'thing' ? thingLast(made, row) : thingIn(made, row, true))) ||
        (wanted && thingIn(wanted, row)) ||
        (shown && (isAsked ? thingIn : thingShown)(shown, row)) ||
        deedIn(asked, row)
  // "Tell me about yourself", or "about credits": it knows that.
  if (wish?.kind === 'search' && ['able', 'cost'].includes(smallTalkIn(text) ?? '')) return undefined
  if (wish || /[?？]/.test(text)) return wish
  // "Slides about owls"
  const named = thingIn(said, { ...row, some: articles, links: subjects })
  return named && !has(row.tells, named.topic) ? named : undefined
}

/**
 * What they want who are asked what it is to be about. "Make a video" or "search", in place of slides, doesn't say it
 * either, but "Google" does. "Give me a video about Rome" orders that instead, but not of a search.
 */
export function wishAbout(text: string, language: Language, kind: Wish['kind']): Wish {
  const wish = wishIn(text, language, true)
  const isOrder = wish && (!wish.topic || (kind !== 'search' && begins(orders[language].shows, text)))
  return isOrder && !/^google\P{L}*$/iu.test(text) ? wish : { kind, topic: text }
}

const refusing =
  /^\P{L}*(?:(?:no|not|never|don[’']?t|do not|nein|nicht|kein\w*|non|ne|não|jangan|tidak|nggak|tak|huwag|hindi|đừng|không)(?!\p{L})|不|别|อย่า|ไม่)|(?:ないで|하지 ?마|(?<!\s(?:or|ou?|oder))\s(?:not?|não|non|nein|nicht))\P{L}*$/iu

export const stopping =
  /^(?:please )?(?:cancel|stop|abort|never ?mind|para|parar|detente|cancela|cancelar|arrête|annule|stopp?|abbrechen|pare|berhenti|hentikan|batal|itigil|dừng(?: lại)?|hủy|やめて|中止|キャンセル|止めて|그만|취소|멈춰|停|停止|取消|หยุด|ยกเลิก)(?: (?:it|that|the task|this|everything))?(?: please)?[.!]*$/iu

const undecided =
  /(?:^|\P{L})(?:surprise (?:me|us)|you (?:choose|decide|pick|tell (?:me|us))|any (?:ideas?|suggestions?)|what (?:do|would) you (?:think|suggest)|(?:pick|suggest) something|why|really|seriously|what do you mean)\P{L}*$|^\P{L}*(?:can|could|will|would|do|are) (?:you|u)\s/iu

/** "Don't", "stop", "you choose", or "can you?", in place of what it is to be about: that would be made, and paid. */
export const isRefusal = (text: string): boolean =>
  no.test(text) || refusing.test(text) || undecided.test(text) || stopping.test(text.trim())

/** What is said out of politeness, and for when, at the end. */
const afterwards =
  /(?:[\s,]+(?:please|thanks|instead|(?:for|by|until|on) (?:\w+day|tomorrow|school|class|work|me|us)|por favor|s’il te plaît|stp|bitte|tolong|nhé))*[\s.?!…。？！"”»」]*$|(?:หน่อย|ครับ|ค่ะ|\s)+$|(?:吗|(?<![酒网])吧)\P{L}*$/iu
