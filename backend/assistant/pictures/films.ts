import { type SceneName, scenes } from './scenes'

interface Shot {
  scene: SceneName
  words: string
}

/** Films in which somebody stands before the scene. */
const played: Record<string, Shot> = {
  friends: { scene: 'meadow', words: 'film @4' },
  party: { scene: 'studio', words: 'film @0+birthday-cake+balloon+wrapped-gift' },
  dog: { scene: 'meadow', words: 'film @0+dog' },
}

/** Those that are recorded, by their names; `scripts/films.ts` does it. */
export const films: Record<string, Shot> = {
  ...Object.fromEntries(
    Object.keys(scenes).map((scene) => [scene, { scene: scene as SceneName, words: 'film' }]),
  ),
  ...played,
}

const things: [thing: string, film: string][] = [
  ['birthday-cake', 'party'],
  ['wrapped-gift', 'party'],
  ['party-popper', 'party'],
  ['balloon', 'party'],
  ['dog', 'dog'],
]

/** The one with these people or things in it, if there is one. */
export const filmWith = ({ people, things: shown }: { people: number; things: string[] }) =>
  people > 0 ? 'friends' : things.find(([thing]) => shown.includes(thing))?.[1]
