import { firstLetters } from '../../../src/core/format/letters'
import { type Language, type Phrase, say, speechIn } from '../languages/speech'
import { type Cast, isAtHomeInWater, writeCast } from '../pictures/Cast'
import { chanceOf, oneOf, shuffled } from '../pictures/chance'
import { films, filmWith } from '../pictures/films'
import type { SceneName } from '../pictures/scenes'
import { isIndoors, thingsIn } from '../pictures/things'
import facts from './facts.json'
import { type Subject, subjectOf } from './subjects'

/** What the assistant has been asked to make. All that it consists of follows from this. */
export interface Product {
  id: string
  title: string
  kind: 'research' | 'slides' | 'picture' | 'film'
  madeAt: number
  /** In which it was asked for; English for early products. */
  language?: Language
  /** Who and what its cover shows. */
  cast?: Cast
  /** Its pages are open to whoever has been given their address. Those of early products lack it. */
  key?: string
}

/** What the addresses of its pages call it: its id is known to more people than may read it. */
export const addressName = ({ id, key }: Product) => (key ? `${id}_${key}` : id)

/** Where a scene is what was asked for, with what it shows already. */
const wanted: [words: RegExp, scene: SceneName, shown: string[]][] = [
  [
    /lighthouse|\bsea\b|seaside|beach|boat|ship|ocean|islands?\b|sunset|sunrise|coast|faro|playa|\bmar\b|atardecer|phare|plage|\bmer\b|leuchtturm|strand|\bmeer\b|küste|farol|praia|pantai|mercusuar|\blaut\b|dagat|bãi biển|hải đăng|ทะเล|ชายหาด|ประภาคาร|海|灯台|灯塔|沙滩|바다|해변|등대/i,
    'coast',
    ['sailboat', 'ship', 'desert-island', 'sun', 'water-wave'],
  ],
  [
    /\bcats?\b|kitten|\bgatos?\b|\bchats?\b|katzen?\b|kucing|\bpusa\b|con mèo|แมว|猫|ネコ|고양이/i,
    'cat',
    ['cat', 'potted-plant'],
  ],
  [
    /northern lights|aurora|\bsnow|winter|cabin|nordlicht|polarlicht|aurores|invierno|hiver|inverno|オーロラ|北极光|오로라/i,
    'northernLights',
    ['snowflake', 'house', 'star'],
  ],
  [
    /(?<!to )\btrains?\b|railway|bridge|\btren\b|\btrem\b|\bzug\b|züge|kereta api|xe lửa|tàu hỏa|รถไฟ|電車|列車|火车|기차/i,
    'train',
    ['locomotive'],
  ],
  [
    /mountain|\blake|\balps\b|valley|hik|montaña|montagne|montanha|\bberge?\b|gunung(?! berapi)|bundok|núi(?! lửa)|ภูเขา(?!ไฟ)|(?<!火)山|산에|등산/i,
    'mountains',
    ['snow-capped-mountain', 'mount-fuji', 'evergreen-tree'],
  ],
  [
    /\bcity|skyline|\bstreet|\btower|ciudad|\bville\b|cidade|\bstadt|\bkota\b|lungsod|thành phố|เมือง|街|城市|도시/i,
    'city',
    [],
  ],
  [/\broad\b|cycling|running|marathon|carretera|\bstraße|estrada/i, 'road', []],
  [/abstract|pattern/i, 'forms', []],
]

const nobody: Cast = { people: 0, things: [] }

interface Composition {
  scene: SceneName
  cast: Cast
}

const isPlace = (title: string) => wanted.some(([words]) => words.test(title))

/** What the cover shows: a scene, and before it those whom it doesn't show itself. */
function compose({ title, kind, language = 'en', cast = nobody }: Product): Composition {
  const [, place, shown = []] = wanted.find(([words]) => words.test(title)) ?? []
  const things = cast.things.filter((thing) => !shown.includes(thing))
  // The window sill has room for one.
  if (place === 'cat' && kind === 'picture' && (cast.people || things.length))
    return { scene: 'meadow', cast }
  const [thing] = things
  const usual = subjectIn(language, title).scenes[0]!
  // Films are recorded with whoever is in them.
  if (kind === 'film') return { scene: place ?? usual, cast: nobody }
  if (kind === 'picture' && (place || cast.people)) {
    return { scene: place ?? 'meadow', cast: { people: cast.people, things } }
  }
  if (place || !thing || (kind !== 'picture' && usual !== 'forms')) {
    return { scene: place ?? usual, cast: nobody }
  }
  return {
    scene: isIndoors(thing) ? 'studio' : isAtHomeInWater(thing) ? 'coast' : 'meadow',
    cast: { people: 0, things: kind === 'picture' ? things : [thing] },
  }
}

/** Where else the cover's thing may stand. */
function sceneriesFor({ things: [thing] }: Cast): SceneName[] {
  if (!thing) return []
  if (isAtHomeInWater(thing)) return ['coast', 'coast']
  return isIndoors(thing) ? ['studio', 'studio'] : ['coast', 'mountains', 'northernLights', 'city']
}

/** English knows more about some fields, and true things about some things. */
function subjectIn(language: Language, title: string): Subject {
  const subject = subjectOf(title)
  if (language !== 'en') return { ...subject, ...speechIn(language).subject }
  const known = thingsIn(title, 'en').find((thing) => Object.hasOwn(facts, thing))
  return known ? { ...subject, findings: facts[known as keyof typeof facts] } : subject
}

/** To be named within a sentence. */
const shortened = (title: string) =>
  firstLetters(title, 50) !== title ? `${firstLetters(title, 36).replace(/\s+\S*$/, '')}…` : title

export interface Picture {
  url: string
  caption: string
}

/** As messages and replies carry it. */
export const toLink = ({ url, caption }: Picture) => ({ url, title: caption, width: 1200, height: 675 })

const quotationMarks: Partial<Record<Language, [before: string, after: string]>> = {
  de: ['„', '“'],
  fr: ['«\u00a0', '\u00a0»'],
  ja: ['「', '」'],
}

/** What goes into a product: the subject's words and pictures, chosen and put in order for this one alone. */
export class Material {
  readonly subject: Subject
  readonly lead: string
  readonly findings: string[]
  readonly sections: (Subject['sections'][number] & { picture: Picture })[]
  readonly sources: (Subject['sources'][number] & { url: string })[]
  readonly cover: Picture
  readonly film: Picture & { still: string }
  /** Where it can be read outside the app. */
  readonly page: string

  constructor(
    readonly product: Product,
    /** Where people reach the back end. */
    readonly origin: string,
  ) {
    const { title, id, language = 'en' } = product
    const chance = chanceOf(title + id)
    this.subject = subjectIn(language, title)
    const { lead, findings, sections, sources, scenes } = this.subject
    const { scene: first, cast } = compose(product)
    const others = scenes.filter((scene) => scene !== first)
    const files = `${origin}/files/assistant`
    this.page = `${files}/product/${addressName(product)}`
    const name = `${[...title].slice(0, 60).join('')} ${[...id].slice(0, 4).join('')}`
    const picture = (scene: string, part: string, caption: string): Picture => ({
      url: `${files}/pictures/${scene}/${encodeURIComponent(name + part)}.jpg`,
      caption,
    })
    this.lead = oneOf(lead, chance).replace('{topic}', () => this.quote(shortened(title)))
    this.findings = shuffled(findings, chance)
    this.cover = picture(first, writeCast(cast), title)
    const order = shuffled(others, chance)
    const again = shuffled(sceneriesFor(cast), chance)
    this.sections = shuffled(sections, chance).map((section, index) => {
      // What it is about comes back on every second one.
      const scenery = index % 2 ? undefined : again[index / 2]
      const part = `${index}${scenery ? writeCast(cast) : ''}`
      return { ...section, picture: picture(scenery ?? order[index % order.length]!, part, section.caption) }
    })
    this.sources = sources.map((source, index) => ({
      ...source,
      url: `${files}/sources/${addressName(product)}/${index + 1}`,
    }))
    const film = (!isPlace(title) && product.cast && filmWith(product.cast)) || first
    const shot = films[film]!
    this.film = {
      url: `${files}/films/${film}.mp4`,
      still: `${files}/pictures/${shot.scene}/${encodeURIComponent(shot.words)}.jpg`,
      caption: say(language, 'filmCaption'),
    }
  }

  /** In the language of whoever has asked. */
  say(phrase: Phrase, places: Record<string, string> = {}): string {
    return say(this.product.language ?? 'en', phrase, places)
  }

  /** In the quotation marks of its language. */
  quote(text: string): string {
    const [before, after] = quotationMarks[this.product.language ?? 'en'] ?? ['“', '”']
    return before + text + after
  }

  /** "46%", or "46 %" in some languages. */
  percent(part: number): string {
    return (part / 100).toLocaleString(this.product.language ?? 'en', { style: 'percent' })
  }

  /** Those of the text, which phones show beside the cover. */
  get inside(): Picture[] {
    return this.sections.map(({ picture }) => picture)
  }

  get pictures(): Picture[] {
    return [this.cover, ...this.inside]
  }
}
