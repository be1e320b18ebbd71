/*
 * Builds the list of playable games once, when the module loads. Two games are written out by
 * hand, and the rest are made from the journey and encounter data, whose remaining fields are
 * turned into a story by createJourney or createEncounter. Journeys become scripts and encounters
 * become personas.
 */
import { seededRandom } from '../assistant/pictures/seededRandom'
import type { Story } from './Story'
import { createEncounter } from './stories/createEncounter'
import { createJourney } from './stories/createJourney'
import { encounters } from './stories/encounters'
import { greyPoint } from './stories/greyPoint'
import { journeys } from './stories/journeys'
import { nightBaker } from './stories/nightBaker'

export interface Game {
  /** Also the name of the game's image and video files. */
  id: string
  name: string
  /** A plot, or a character to meet. */
  category: 'script' | 'persona'
  intro: string
  music: string
  maxPlayers: number
  activePlayers: number
  /** Hidden in teen mode. */
  isForAdults?: boolean
  story: Story
}

/**
 * Cubing pulls draws between 0 and 1 towards 0, so high numbers are rare: a draw of 0.5 gives 40 +
 * 0.125 * 9000 = 1165, and the result stays between 40 and 9040.
 */
const fakeActivePlayers = (id: string) => Math.round(40 + seededRandom(id)() ** 3 * 9000)

export const games: readonly Game[] = [
  {
    id: 'grey-point',
    name: 'The Light at Grey Point',
    category: 'script',
    intro:
      'The lighthouse has gone dark, a ship with forty people on board is on its way, and the keeper says it was no accident.',
    music: 'sea.mp3',
    maxPlayers: 6,
    activePlayers: 12840,
    story: greyPoint,
  },
  {
    id: 'night-baker',
    name: 'Noor, the Night Baker',
    category: 'persona',
    intro: 'Her bread brings back what you’ve forgotten. She never eats it herself.',
    music: 'lamplight.mp3',
    maxPlayers: 4,
    activePlayers: 15320,
    story: nightBaker,
  },
  ...journeys.map(({ id, name, intro, isForAdults = false, ...details }): Game => {
    const game = {
      id,
      name,
      intro,
      isForAdults,
      activePlayers: fakeActivePlayers(id),
      story: createJourney(id, details),
    }
    // The category is set here and not in the constant above, where TypeScript would widen it to
    // string and the result would no longer fit Game.
    return { ...game, category: 'script', music: 'wander.mp3', maxPlayers: 6 }
  }),
  ...encounters.map(({ id, name, intro, isForAdults = false, ...details }): Game => {
    const game = {
      id,
      name,
      intro,
      isForAdults,
      activePlayers: fakeActivePlayers(id),
      story: createEncounter(id, name, details),
    }
    return { ...game, category: 'persona', music: 'lamplight.mp3', maxPlayers: 4 }
  }),
]
