import type { Language } from '../languages/translations'
import { emojiSvgBody, findDrawableThings } from './drawableThings'
import { mixColors } from './Palette'
import type { SceneCanvas } from './SceneCanvas'
import { pickRandom } from './seededRandom'

/** People and things in the foreground of a scene. */
export interface Figures {
  people: number
  things: string[]
}

const numberWordPatterns =
  'two|dos|deux|zwei|dois|duas|dua|dalawa|hai|สอง|二人|2人|둘|两 three|tres|trois|drei|três|tiga|tatlo|ba|สาม|三人|3人|셋|三 four|cuatro|quatre|vier|quatro|empat|apat|bốn|สี่|四人|4人|넷|四 five|cinco|cinq|fünf|lima|năm|ห้า|五人|5人|다섯|五 six|seis|six|sechs|enam|anim|sáu|หก|六人|6人|여섯|六'
    .split(' ')
    .map((pattern) => new RegExp(`(?<!\\p{Script=Latin})(?:${pattern})`, 'iu'))
const groupWordsPattern =
  /(?<!\p{L})(?:us|friends|everybody|everyone|our (?:group|gang|team)|nosotros|nosotras|(?:los|las) (?:dos|tres|cuatro|cinco|seis)|amigos|amigas|nous|ami(?:e)?s|uns|freunde|nós|kita|kami|teman-teman|tayo|natin|kaibigan|chúng (?:tôi|mình|ta)|bạn bè)(?!\p{L})|私たち|みんな|友達|우리|친구|我们|朋友|พวกเรา|เพื่อน/iu
const maxPeople = 7

/** Finds four people and a dog in "the four of us with a dog". "All of us" stands for all members of the group. */
export function parsePeopleAndThings(text: string, language: Language, groupSize: number): Figures {
  /** 1 if there is no number word. */
  const spelledOutNumber = numberWordPatterns.findIndex((pattern) => pattern.test(text)) + 2
  const digit = Number(/(?<!\d)([2-7])(?!\d)/.exec(text)?.[1])
  const people = groupWordsPattern.test(text)
    ? digit || (spelledOutNumber > 1 ? spelledOutNumber : Math.min(maxPeople, Math.max(2, groupSize)))
    : 0
  return { people, things: findDrawableThings(text, language) }
}

/** Encodes the figures for the URL of an image. */
export const encodeFigures = ({ people, things }: Figures) =>
  people || things.length ? ` @${[people, ...things].join('+')}` : ''

export function decodeFigures(seed: string): Figures {
  const [people, ...things] = (/ @(\d(?:\+[\w-]+)*)$/.exec(seed)?.[1] ?? '').split('+')
  return { people: Math.min(maxPeople, Number(people) || 0), things: things.slice(0, 3) }
}

/** Emoji that only show a head, so they look out from behind the hill. */
const headOnlyThings = new Set(
  'fox wolf bear polar-bear panda koala lion frog hamster unicorn raccoon robot alien clown-face'.split(' '),
)

const flyingThings = new Set(
  'bat bird dragon dove eagle parrot butterfly honeybee lady-beetle airplane helicopter satellite rocket flying-saucer full-moon ringed-planet comet star balloon kite'.split(
    ' ',
  ),
)

const swimmingThings = new Set(
  'whale dolphin seal shark octopus jellyfish squid fish tropical-fish duck swan canoe speedboat ship'.split(
    ' ',
  ),
)
export const belongsInWater = (thing: string) => swimmingThings.has(thing)

/** Puts figures on a hill in front of the scene, or in the air or in the water if they belong there. */
export function drawFigures(c: SceneCanvas, { people, things }: Figures, scene: string): string {
  const isIndoors = scene === 'studio'
  const hill = c.terrainOutline(700, 12, 0.1)
  const layers = { far: '', near: '' }
  for (const [i, thing] of things.entries()) {
    const size = people ? 150 : things.length > 1 ? 250 : 330
    const x = people
      ? 600 + (i % 2 ? -1 : 1) * (people * 52 + 120 + i * 40)
      : 600 + (i - (things.length - 1) / 2) * (size + 30)
    const hop = Math.abs(Math.sin(c.time * 2.4 + i)) * size * 0.05
    const figureAt = (y: number) =>
      `<g transform="translate(${x - size / 2} ${y - hop - size * 0.97}) scale(${size / 32})">${emojiSvgBody(thing)}</g>`
    if (!isIndoors && flyingThings.has(thing)) {
      layers.far += figureAt(people ? 330 : 480 - i * 60)
    } else if (scene === 'coast' && swimmingThings.has(thing)) {
      layers.far += drawInWater(c, x, people ? 600 : 650, size, figureAt(people ? 640 : 710))
    } else if (!isIndoors && headOnlyThings.has(thing)) {
      layers.far += figureAt(hill(x) + size * 0.2)
    } else {
      const y = hill(x) + 8
      layers.near += `<ellipse cx="${x}" cy="${y - 4}" rx="${size * 0.4}" ry="${size * 0.05}" fill="#0b0820" opacity=".3"/>${figureAt(y)}`
    }
  }
  const ground =
    !isIndoors && (people || layers.near) ? c.fillBelow(hill, c.colorAtDistance(0.06), c.palette.land) : ''
  return layers.far + ground + layers.near + (people ? drawPeople(c, people, hill) : '')
}

/** Cuts off a figure at the water surface, and draws ripples around it. */
function drawInWater(c: SceneCanvas, x: number, waterline: number, size: number, figure: string): string {
  const id = `water${Math.round(x)}`
  const rings = c.repeat(
    3,
    (i) =>
      `<ellipse cx="${x}" cy="${waterline + i * 7}" rx="${size * (0.5 + i * 0.14)}" ry="${size * (0.035 + i * 0.012)}" fill="none" stroke="#fff" stroke-width="${4 - i}" opacity="${0.7 - i * 0.2}"/>`,
  )
  return `<clipPath id="${id}"><path d="M0 0H1200V${waterline}H0Z"/></clipPath><g clip-path="url(#${id})">${figure}</g>${rings.join('')}`
}

const coatColors = ['#e8573a', '#f2b134', '#3f8f8b', '#6c63d9', '#d9527f', '#4d7fc4', '#f3e3c7']
const hairColors = ['#2a1a1c', '#6b3f26', '#c98a3f', '#1c1a26', '#8d4a2f', '#e0c08a']
const skinColors = ['#f0c3a0', '#c98d66', '#8a5a3c', '#e3ab83', '#5f3c2a']

/** Draws people from behind, arm in arm. */
function drawPeople(c: SceneCanvas, count: number, ground: (x: number) => number): string {
  const gap = Math.min(104, 640 / count)
  const shade = (color: string) => mixColors(color, c.palette.land, c.palette.lamp ? 0.3 : 0.1)
  const firstCoat = Math.floor(c.random() * coatColors.length)
  const people = c.repeat(count, (i) => {
    const x = 600 + (i - (count - 1) / 2) * gap
    return {
      x,
      y: ground(x) + 6,
      size: c.randomBetween(0.92, 1.1),
      coat: shade(coatColors[(firstCoat + i) % coatColors.length]!),
      hair: shade(pickRandom(hairColors, c.random)),
      skin: shade(pickRandom(skinColors, c.random)),
      trousers: shade(pickRandom(['#26314f', '#3d2f4a', '#1f3a3d', '#4a4038'], c.random)),
      style: Math.floor(c.random() * 4),
    }
  })
  const bodies = people.map(({ x, y, size, coat, hair, skin, trousers, style }) => {
    const heads = [
      `<circle cy="-229" r="26" fill="${hair}"/>`,
      `<path d="M-27-229a27 27 0 0 1 54 0q3 34 10 58-37 13-74 0 7-24 10-58Z" fill="${hair}"/>`,
      `<circle cy="-229" r="26" fill="${hair}"/><circle cy="-261" r="12" fill="${hair}"/>`,
      `<circle cy="-227" r="25" fill="${hair}"/><path d="M-27-230a27 27 0 0 1 54 0v6h-54Z" fill="${coat}"/><circle cy="-259" r="7" fill="${coat}"/>`,
    ]
    return `<g transform="translate(${x} ${y}) scale(${size})"><path d="M-27-112H27L24 0H5L0-88L-5 0H-24Z" fill="${trousers}"/><path d="M-8-212h16v22h-16Z" fill="${skin}"/><path d="M-38-172Q-36-196-12-198H12Q36-196 38-172L32-98Q0-90-32-98Z" fill="${coat}"/><circle cx="-25" cy="-224" r="5" fill="${skin}"/><circle cx="25" cy="-224" r="5" fill="${skin}"/>${heads[style]}</g>`
  })
  const arm = (from: string, to: string, coat: string, hand: [number, number], skin: string) =>
    `<path d="M${from}${to}" stroke="${coat}" stroke-width="21" stroke-linecap="round" fill="none"/><circle cx="${hand[0]}" cy="${hand[1]}" r="9" fill="${skin}"/>`
  const arms = people.slice(1).map((right, i) => {
    const { x, y, size, coat, skin } = people[i]!
    const end: [number, number] = [right.x + 14, right.y - 170 * right.size]
    return arm(
      `${x + 27 * size} ${y - 178 * size}`,
      `Q${(x + right.x) / 2} ${y - 192 * size} ${end[0] - 8} ${end[1]}`,
      coat,
      end,
      skin,
    )
  })
  // The people at both ends wave.
  const wave = Math.sin(c.time * 5) * 9
  const wavingArms = [people[0]!, people.at(-1)!].map(({ x, y, size, coat, skin }, i) => {
    const side = i ? 1 : -1
    const hand: [number, number] = [x + side * (66 + wave) * size, y - 268 * size]
    return arm(
      `${x + side * 28 * size} ${y - 178 * size}`,
      `Q${x + side * 62 * size} ${y - 196 * size} ${hand[0]} ${hand[1] + 8}`,
      coat,
      hand,
      skin,
    )
  })
  return [wavingArms[0], wavingArms[1], ...bodies, ...arms].join('')
}
