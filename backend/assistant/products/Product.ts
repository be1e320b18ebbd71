import { truncateGraphemes } from '../../../src/core/format/truncateGraphemes'
import { type Language, type PhraseKey, translate, translationsFor } from '../languages/translations'
import { belongsIndoors, findDrawableThings } from '../pictures/drawableThings'
import { belongsInWater, encodeFigures, type Figures } from '../pictures/Figures'
import type { SceneName } from '../pictures/scenes'
import { pickRandom, seededRandom, shuffle } from '../pictures/seededRandom'
import { findVideoWith, recordedVideos } from '../pictures/videos'
import facts from './facts.json'
import { findSubject, type Subject } from './subjects'

/** What the assistant has been asked to make. All that it consists of follows from this. */
export interface Product {
  id: string
  title: string
  kind: 'research' | 'slides' | 'picture' | 'film'
  madeAt: number
  /** In which it was asked for; English for early products. */
  language?: Language
  /** Who and what its cover shows. */
  cast?: Figures
  /** Its pages are open to whoever has been given their address. Those of early products lack it. */
  key?: string
}

/** What the addresses of its pages call it: its id is known to more people than may read it. */
export const urlName = ({ id, key }: Product) => (key ? `${id}_${key}` : id)

/** Where a scene is what was asked for, with what it shows already. */
const scenePatterns: [words: RegExp, scene: SceneName, shown: string[]][] = [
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

const emptyFigures: Figures = { people: 0, things: [] }

interface CoverComposition {
  scene: SceneName
  cast: Figures
}

const matchesScene = (title: string) => scenePatterns.some(([words]) => words.test(title))

/** What the cover shows: a scene, and before it those whom it doesn't show itself. */
function composeCover({ title, kind, language = 'en', cast = emptyFigures }: Product): CoverComposition {
  const [, place, shown = []] = scenePatterns.find(([words]) => words.test(title)) ?? []
  const things = cast.things.filter((thing) => !shown.includes(thing))
  // The window sill has room for one.
  if (place === 'cat' && kind === 'picture' && (cast.people || things.length))
    return { scene: 'meadow', cast }
  const [thing] = things
  const usual = localizedSubject(language, title).scenes[0]!
  // Films are recorded with whoever is in them.
  if (kind === 'film') return { scene: place ?? usual, cast: emptyFigures }
  if (kind === 'picture' && (place || cast.people)) {
    return { scene: place ?? 'meadow', cast: { people: cast.people, things } }
  }
  if (place || !thing || (kind !== 'picture' && usual !== 'forms')) {
    return { scene: place ?? usual, cast: emptyFigures }
  }
  return {
    scene: belongsIndoors(thing) ? 'studio' : belongsInWater(thing) ? 'coast' : 'meadow',
    cast: { people: 0, things: kind === 'picture' ? things : [thing] },
  }
}

/** Where else the cover's thing may stand. */
function otherScenesFor({ things: [thing] }: Figures): SceneName[] {
  if (!thing) return []
  if (belongsInWater(thing)) return ['coast', 'coast']
  return belongsIndoors(thing) ? ['studio', 'studio'] : ['coast', 'mountains', 'northernLights', 'city']
}

/** English knows more about some fields, and true things about some things. */
function localizedSubject(language: Language, title: string): Subject {
  const subject = findSubject(title)
  if (language !== 'en') return { ...subject, ...translationsFor(language).subject }
  const known = findDrawableThings(title, 'en').find((thing) => Object.hasOwn(facts, thing))
  return known ? { ...subject, findings: facts[known as keyof typeof facts] } : subject
}

/** To be named within a sentence. */
const truncateTitle = (title: string) =>
  truncateGraphemes(title, 50) !== title ? `${truncateGraphemes(title, 36).replace(/\s+\S*$/, '')}…` : title

export interface CaptionedImage {
  url: string
  caption: string
}

/** As messages and replies carry it. */
export const toImageLink = ({ url, caption }: CaptionedImage) => ({
  url,
  title: caption,
  width: 1200,
  height: 675,
})

const quotationMarks: Partial<Record<Language, [before: string, after: string]>> = {
  de: ['„', '“'],
  fr: ['«\u00a0', '\u00a0»'],
  ja: ['「', '」'],
}

/** What goes into a product: the subject's words and pictures, chosen and put in order for this one alone. */
export class ProductContent {
  readonly subject: Subject
  readonly leadText: string
  readonly findings: string[]
  readonly sections: (Subject['sections'][number] & { picture: CaptionedImage })[]
  readonly sources: (Subject['sources'][number] & { url: string })[]
  readonly coverImage: CaptionedImage
  readonly video: CaptionedImage & { still: string }
  /** Where it can be read outside the app. */
  readonly pageUrl: string

  constructor(
    readonly product: Product,
    /** Where people reach the back end. */
    readonly origin: string,
  ) {
    const { title, id, language = 'en' } = product
    const chance = seededRandom(title + id)
    this.subject = localizedSubject(language, title)
    const { lead, findings, sections, sources, scenes } = this.subject
    const { scene: first, cast } = composeCover(product)
    const others = scenes.filter((scene) => scene !== first)
    const files = `${origin}/files/assistant`
    this.pageUrl = `${files}/product/${urlName(product)}`
    const name = `${[...title].slice(0, 60).join('')} ${[...id].slice(0, 4).join('')}`
    const picture = (scene: string, part: string, caption: string): CaptionedImage => ({
      url: `${files}/pictures/${scene}/${encodeURIComponent(name + part)}.jpg`,
      caption,
    })
    this.leadText = pickRandom(lead, chance).replace('{topic}', () =>
      this.addQuotationMarks(truncateTitle(title)),
    )
    this.findings = shuffle(findings, chance)
    this.coverImage = picture(first, encodeFigures(cast), title)
    const order = shuffle(others, chance)
    const again = shuffle(otherScenesFor(cast), chance)
    this.sections = shuffle(sections, chance).map((section, index) => {
      // What it is about comes back on every second one.
      const scenery = index % 2 ? undefined : again[index / 2]
      const part = `${index}${scenery ? encodeFigures(cast) : ''}`
      return { ...section, picture: picture(scenery ?? order[index % order.length]!, part, section.caption) }
    })
    this.sources = sources.map((source, index) => ({
      ...source,
      url: `${files}/sources/${urlName(product)}/${index + 1}`,
    }))
    const film = (!matchesScene(title) && product.cast && findVideoWith(product.cast)) || first
    const shot = recordedVideos[film]!
    this.video = {
      url: `${files}/films/${film}.mp4`,
      still: `${files}/pictures/${shot.scene}/${encodeURIComponent(shot.seed)}.jpg`,
      caption: translate(language, 'filmCaption'),
    }
  }

  /** In the language of whoever has asked. */
  translate(phrase: PhraseKey, places: Record<string, string> = {}): string {
    return translate(this.product.language ?? 'en', phrase, places)
  }

  /** In the quotation marks of its language. */
  addQuotationMarks(text: string): string {
    const [before, after] = quotationMarks[this.product.language ?? 'en'] ?? ['“', '”']
    return before + text + after
  }

  /** "46%", or "46 %" in some languages. */
  formatPercent(part: number): string {
    return (part / 100).toLocaleString(this.product.language ?? 'en', { style: 'percent' })
  }

  /** Those of the text, which phones show beside the cover. */
  get sectionImages(): CaptionedImage[] {
    return this.sections.map(({ picture }) => picture)
  }

  get allImages(): CaptionedImage[] {
    return [this.coverImage, ...this.sectionImages]
  }
}
