/*
 * Assembles all games into one list at load time, with the two handwritten ones first, then the
 * journeys, then the encounters. For the latter two, id, name, intro and the adult flag are split
 * off, and the other fields go to journey or encounter, which supply the story.
 */
import { chanceOf } from '../assistant/pictures/chance'
import type { Story } from './Story'
import { encounter } from './stories/encounter'
import { encounters } from './stories/encounters'
import { greyPoint } from './stories/greyPoint'
import { journey } from './stories/journey'
import { journeys } from './stories/journeys'
import { nightBaker } from './stories/nightBaker'

export interface Game {
  /** Also the name of its picture. */
  id: string
  name: string
  /** A plot, or a character whom one meets. */
  category: 'script' | 'persona'
  intro: string
  music: string
  mostPlayers: number
  /** How many play it these days. */
  activity: number
  /** Hidden in teen mode. */
  isForAdults?: boolean
  story: Story
}

/**
 * The number is derived from the id, not counted. The power is applied before the multiplication,
 * so a draw of 0.2 gives 40 + 0.008 * 9000 = 112.
 */
const activityOf = (id: string) => Math.round(40 + chanceOf(id)() ** 3 * 9000)

export const games: readonly Game[] = [
  {
    id: 'grey-point',
    name: 'The Light at Grey Point',
    category: 'script',
    intro:
      'The lighthouse has gone dark, a ship with forty people on board is on its way, and the keeper says it was no accident.',
    music: 'sea.mp3',
    mostPlayers: 6,
    activity: 12840,
    story: greyPoint,
  },
  {
    id: 'night-baker',
    name: 'Noor, the Night Baker',
    category: 'persona',
    intro: 'Her bread brings back what you’ve forgotten. She never eats it herself.',
    music: 'lamplight.mp3',
    mostPlayers: 4,
    activity: 15320,
    story: nightBaker,
  },
  ...journeys.map(({ id, name, intro, isForAdults = false, ...own }): Game => {
    // A missing adult flag has become false by now, while the handwritten games leave it
    // undefined, so readers should treat both alike.
    const game = { id, name, intro, isForAdults, activity: activityOf(id), story: journey(id, own) }
    return { ...game, category: 'script', music: 'wander.mp3', mostPlayers: 6 }
  }),
  ...encounters.map(({ id, name, intro, isForAdults = false, ...own }): Game => {
    // Unlike a journey, an encounter also needs the name to build its story.
    const game = { id, name, intro, isForAdults, activity: activityOf(id), story: encounter(id, name, own) }
    return { ...game, category: 'persona', music: 'lamplight.mp3', mostPlayers: 4 }
  }),
]
