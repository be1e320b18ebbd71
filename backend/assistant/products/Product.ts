import { truncateGraphemes } from '../../../src/core/format/truncateGraphemes'
import { type Language, type PhraseKey, translate, translationsFor } from '../languages/translations'
import { belongsIndoors, findDrawableThings } from '../pictures/drawableThings'
import { belongsInWater, encodeFigures, type Figures } from '../pictures/Figures'
import type { SceneName } from '../pictures/scenes'
import { pickRandom, seededRandom, shuffle } from '../pictures/seededRandom'
import { findVideoWith, prerenderedVideos } from '../pictures/videos'
import facts from './facts.json'
import { findSubject, type Subject } from './subjects'

/** A product that the assistant was asked to make. Its content is derived from these fields. */
export interface Product {
  id: string
  title: string
  kind: 'research' | 'slides' | 'picture' | 'film'
  madeAt: number
  /** Language of the request. Undefined for old products, which are in English. */
  language?: Language
  /** People and things on the cover. */
  cast?: Figures
  /** Secret part of the product's URLs. Anyone who has such a URL can open it. Undefined for old products. */
  key?: string
}

/** The product's name in URLs. The id alone isn't enough, because users without access may know it. */
export const idWithKey = ({ id, key }: Product) => (key ? `${id}_${key}` : id)

/** Scenes for certain titles, with the things that the scene already shows. */
const scenePatterns: [pattern: RegExp, scene: SceneName, shown: string[]][] = [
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

const matchesScene = (title: string) => scenePatterns.some(([pattern]) => pattern.test(title))

/** Chooses a scene for the cover, and puts people and things in front that the scene doesn't show itself. */
function composeCover({ title, kind, language = 'en', cast = emptyFigures }: Product): CoverComposition {
  const [, matchingScene, shown = []] = scenePatterns.find(([pattern]) => pattern.test(title)) ?? []
  const things = cast.things.filter((thing) => !shown.includes(thing))
  const [thing] = things
  const defaultScene = localizedSubject(language, title).scenes[0]!
  if (kind === 'picture') {
    const hasCompany = cast.people > 0 || things.length > 0
    // The window sill only has room for the cat.
    if (matchingScene === 'cat' && hasCompany) return { scene: 'meadow', cast }
    const sceneForCast = cast.people ? 'meadow' : thing ? sceneForThing(thing) : defaultScene
    return { scene: matchingScene ?? sceneForCast, cast: { people: cast.people, things } }
  }
  // Reports and slides only show a thing if their cover would be abstract otherwise. Videos are prerecorded, so nothing
  // can be added to them.
  const canShowThing = kind !== 'film' && !matchingScene && defaultScene === 'forms'
  if (thing && canShowThing) return { scene: sceneForThing(thing), cast: { people: 0, things: [thing] } }
  return { scene: matchingScene ?? defaultScene, cast: emptyFigures }
}

const sceneForThing = (thing: string): SceneName =>
  belongsIndoors(thing) ? 'studio' : belongsInWater(thing) ? 'coast' : 'meadow'

/** Scenes in which the thing on the cover can appear again. */
function otherScenesFor({ things: [thing] }: Figures): SceneName[] {
  if (!thing) return []
  if (belongsInWater(thing)) return ['coast', 'coast']
  return belongsIndoors(thing) ? ['studio', 'studio'] : ['coast', 'mountains', 'northernLights', 'city']
}

/** Returns the texts and scenes for a title. Only English has several subjects, and facts about some things. */
function localizedSubject(language: Language, title: string): Subject {
  const subject = findSubject(title)
  if (language !== 'en') return { ...subject, ...translationsFor(language).subject }
  const thingWithFacts = findDrawableThings(title, 'en').find((thing) => Object.hasOwn(facts, thing))
  return thingWithFacts ? { ...subject, findings: facts[thingWithFacts as keyof typeof facts] } : subject
}

/** Shortens a title for use within a sentence. */
const truncateTitle = (title: string) =>
  truncateGraphemes(title, 50) !== title ? `${truncateGraphemes(title, 36).replace(/\s+\S*$/, '')}…` : title

export interface CaptionedImage {
  url: string
  caption: string
}

/** The format of images in messages and API responses. */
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

/**
 * The texts and images of a product. They are picked at random from its subject, but always the same for the same
 * product.
 */
export class ProductContent {
  readonly subject: Subject
  readonly leadText: string
  readonly findings: string[]
  readonly sections: (Subject['sections'][number] & { picture: CaptionedImage })[]
  readonly sources: (Subject['sources'][number] & { url: string })[]
  readonly coverImage: CaptionedImage
  readonly video: CaptionedImage & { still: string }
  /** Page for reading the product outside the app. */
  readonly pageUrl: string

  constructor(
    readonly product: Product,
    /** Origin of the back end, for URLs. */
    readonly origin: string,
  ) {
    const { title, id, language = 'en' } = product
    const random = seededRandom(title + id)
    this.subject = localizedSubject(language, title)
    const { lead, findings, sections, sources, scenes } = this.subject
    const { scene: coverScene, cast } = composeCover(product)
    const otherScenes = scenes.filter((scene) => scene !== coverScene)
    const files = `${origin}/files/assistant`
    this.pageUrl = `${files}/product/${idWithKey(product)}`
    const imageSeed = `${[...title].slice(0, 60).join('')} ${[...id].slice(0, 4).join('')}`
    const sceneImage = (scene: string, seedSuffix: string, caption: string): CaptionedImage => ({
      url: `${files}/pictures/${scene}/${encodeURIComponent(imageSeed + seedSuffix)}.jpg`,
      caption,
    })
    this.leadText = pickRandom(lead, random).replace('{topic}', () =>
      this.addQuotationMarks(truncateTitle(title)),
    )
    this.findings = shuffle(findings, random)
    this.coverImage = sceneImage(coverScene, encodeFigures(cast), title)
    const shuffledScenes = shuffle(otherScenes, random)
    const scenesWithThing = shuffle(otherScenesFor(cast), random)
    this.sections = shuffle(sections, random).map((section, index) => {
      // Every second section shows the thing on the cover again.
      const sceneWithThing = index % 2 ? undefined : scenesWithThing[index / 2]
      const seedSuffix = `${index}${sceneWithThing ? encodeFigures(cast) : ''}`
      return {
        ...section,
        picture: sceneImage(
          sceneWithThing ?? shuffledScenes[index % shuffledScenes.length]!,
          seedSuffix,
          section.caption,
        ),
      }
    })
    this.sources = sources.map((source, index) => ({
      ...source,
      url: `${files}/sources/${idWithKey(product)}/${index + 1}`,
    }))
    // Prefer a video with the same people or things, unless the title names a scene.
    const videoName = (!matchesScene(title) && product.cast && findVideoWith(product.cast)) || coverScene
    const videoShot = prerenderedVideos[videoName]!
    this.video = {
      url: `${files}/films/${videoName}.mp4`,
      still: `${files}/pictures/${videoShot.scene}/${encodeURIComponent(videoShot.seed)}.jpg`,
      caption: translate(language, 'filmCaption'),
    }
  }

  /** In the product's language. */
  translate(phrase: PhraseKey, values: Record<string, string> = {}): string {
    return translate(this.product.language ?? 'en', phrase, values)
  }

  addQuotationMarks(text: string): string {
    const [before, after] = quotationMarks[this.product.language ?? 'en'] ?? ['“', '”']
    return before + text + after
  }

  /** "46%", or "46 %" in some languages. */
  formatPercent(percent: number): string {
    return (percent / 100).toLocaleString(this.product.language ?? 'en', { style: 'percent' })
  }

  /** The images in the text, which the app shows next to the cover. */
  get sectionImages(): CaptionedImage[] {
    return this.sections.map(({ picture }) => picture)
  }

  get allImages(): CaptionedImage[] {
    return [this.coverImage, ...this.sectionImages]
  }
}
