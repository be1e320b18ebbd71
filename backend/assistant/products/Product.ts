import { chanceOf, oneOf, shuffled } from '../pictures/chance'
import type { SceneName } from '../pictures/scenes'
import { type Subject, subjectOf } from './subjects'

/** What the assistant has been asked to make. All that it consists of follows from this. */
export interface Product {
  id: string
  title: string
  kind: 'research' | 'slides' | 'picture' | 'film'
  madeAt: number
  /** Its pages are open to whoever has been given their address. Those of early products lack it. */
  key?: string
}

/** What the addresses of its pages call it: its id is known to more people than may read it. */
export const addressName = ({ id, key }: Product) => (key ? `${id}_${key}` : id)

/** Where a scene is what was asked for. Otherwise the subject has a fitting one. */
const wanted: [RegExp, SceneName][] = [
  [/lighthouse|\bsea\b|beach|boat|ship|ocean|island|sunset|sunrise|coast/i, 'coast'],
  [/\bcats?\b|kitten|pet\b/i, 'cat'],
  [/northern lights|aurora|snow|winter|cabin/i, 'northernLights'],
  [/train|railway|bridge/i, 'train'],
  [/mountain|lake|alps|valley|hik/i, 'mountains'],
  [/city|skyline|street|tower/i, 'city'],
  [/\broad|\bcars?\b|bike|cycling|running/i, 'road'],
  [/abstract|pattern|logo|poster|art\b/i, 'forms'],
]

export const sceneOf = (title: string): SceneName =>
  wanted.find(([words]) => words.test(title))?.[1] ?? subjectOf(title).scenes[0]!

export interface Picture {
  url: string
  caption: string
}

/** As messages and replies carry it. */
export const toLink = ({ url, caption }: Picture) => ({ url, title: caption, width: 1200, height: 675 })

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
    const { title, id } = product
    const chance = chanceOf(title + id)
    this.subject = subjectOf(title)
    const { lead, findings, sections, sources, scenes } = this.subject
    const first = sceneOf(title)
    const others = scenes.filter((scene) => scene !== first)
    const files = `${origin}/files/assistant`
    this.page = `${files}/product/${addressName(product)}`
    const picture = (scene: string, part: string, caption: string): Picture => ({
      url: `${files}/pictures/${scene}/${encodeURIComponent(`${title.slice(0, 60)} ${id.slice(0, 4)}${part}`)}.jpg`,
      caption,
    })
    this.lead = oneOf(lead, chance).replace('{topic}', title.length > 50 ? 'this' : `“${title}”`)
    this.findings = shuffled(findings, chance)
    this.cover = picture(first, '', title)
    const order = shuffled(others, chance)
    this.sections = shuffled(sections, chance).map((section, index) => ({
      ...section,
      picture: picture(order[index % order.length]!, String(index), section.caption),
    }))
    this.sources = sources.map((source, index) => ({
      ...source,
      url: `${files}/sources/${addressName(product)}/${index + 1}`,
    }))
    this.film = {
      url: `${files}/films/${first}.mp4`,
      still: `${files}/pictures/${first}/film.jpg`,
      caption: 'A minute of calm, in six seconds.',
    }
  }

  get pictures(): Picture[] {
    return [this.cover, ...this.sections.map(({ picture }) => picture)]
  }
}
