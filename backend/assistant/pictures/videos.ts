import { type SceneName, scenes } from './scenes'

interface VideoShot {
  scene: SceneName
  seed: string
}

/** Videos with people or things in the foreground. */
const peopleVideos: Record<string, VideoShot> = {
  friends: { scene: 'meadow', seed: 'film @4' },
  party: { scene: 'studio', seed: 'film @0+birthday-cake+balloon+wrapped-gift' },
  dog: { scene: 'meadow', seed: 'film @0+dog' },
}

/** All recorded videos by name. `scripts/renderSceneVideos.ts` records them. */
export const prerenderedVideos: Record<string, VideoShot> = {
  ...Object.fromEntries(
    Object.keys(scenes).map((scene) => [scene, { scene: scene as SceneName, seed: 'film' }]),
  ),
  ...peopleVideos,
}

const videoByThing: [thing: string, video: string][] = [
  ['birthday-cake', 'party'],
  ['wrapped-gift', 'party'],
  ['party-popper', 'party'],
  ['balloon', 'party'],
  ['dog', 'dog'],
]

/** Finds a video with these people or things in it. */
export const findVideoWith = ({ people, things: visibleThings }: { people: number; things: string[] }) =>
  people > 0 ? 'friends' : videoByThing.find(([thing]) => visibleThings.includes(thing))?.[1]
