import type { Story } from './Story'
import { greyPoint } from './stories/greyPoint'

export interface Game {
  id: string
  name: string
  category: 'script' | 'persona'
  intro: string
  /** A portrait for cards; the room begins with it, too. */
  picture: string
  music: string
  mostPlayers: number
  /** How many play it these days. */
  activity: number
  /** Hidden in teen mode. */
  isForAdults?: boolean
  story: Story
}

export const games: readonly Game[] = [
  {
    id: 'grey-point',
    name: 'The Light at Grey Point',
    category: 'script',
    intro:
      'The lamp of the lighthouse has gone out, a ship with forty people is on its way, and the keeper says that it was no accident.',
    picture: 'grey-point.webp',
    music: 'sea.ogg',
    mostPlayers: 6,
    activity: 12840,
    story: greyPoint,
  },
]
