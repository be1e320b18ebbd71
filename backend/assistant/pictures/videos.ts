import { type SceneName, scenes } from './scenes'

interface VideoShot {
  scene: SceneName
  seed: string
}

/** Films in which somebody stands before the scene. */
const peopleVideos: Record<string, VideoShot> = {
  friends: { scene: 'meadow', seed: 'film @4' },
  party: { scene: 'studio', seed: 'film @0+birthday-cake+balloon+wrapped-gift' },
  dog: { scene: 'meadow', seed: 'film @0+dog' },
}

/** Those that are recorded, by their names; `scripts/renderSceneVideos.ts` does it. */
export const recordedVideos: Record<string, VideoShot> = {
  ...Object.fromEntries(
    Object.keys(scenes).map((scene) => [scene, { scene: scene as SceneName, seed: 'film' }]),
  ),
  ...peopleVideos,
}

const videoByThing: [thing: string, film: string][] = [
  ['birthday-cake', 'party'],
  ['wrapped-gift', 'party'],
  ['party-popper', 'party'],
  ['balloon', 'party'],
  ['dog', 'dog'],
]

/** The one with these people or things in it, if there is one. */
export const findVideoWith = ({ people, things: shown }: { people: number; things: string[] }) =>
  people > 0 ? 'friends' : videoByThing.find(([thing]) => shown.includes(thing))?.[1]
