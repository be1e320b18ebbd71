/*
 * Suggests three movies for the mood in a question, and picks one of them at random if asked.
 * Naming another mood or asking for more calls the same function with a new question.
 */
import type { AssistantReply } from '../AssistantReply'

/**
 * The first match wins. The last row catches what names no mood, and is left out of the expected
 * replies, where it would match nearly anything.
 */
const moviesByMood: [pattern: RegExp, movies: string[]][] = [
  [/funn|comed|laugh|light|happy/i, ['Some Like It Hot', 'Paddington 2', 'The Grand Budapest Hotel']],
  [/sad|cry|romantic|romance|love|feel/i, ['Before Sunrise', 'Amélie', 'Past Lives']],
  [/scar|horror|creepy|thrill|tense|suspense/i, ['Rear Window', 'Get Out', 'Alien']],
  [/kid|child|famil|animat/i, ['My Neighbor Totoro', 'Coco', 'The Iron Giant']],
  [/./, ['Ocean’s Eleven', 'Spirited Away', 'Knives Out']],
]

export function suggestMovie(question: string): AssistantReply {
  const moodIndex = moviesByMood.findIndex(([pattern]) => pattern.test(question))
  const [, movies] = moviesByMood[moodIndex]!
  const pickRandom = () => movies[Math.floor(Math.random() * movies.length)]!
  return {
    text: `Three you won’t regret:\n\n${movies.map((movie) => `- **${movie}**`).join('\n')}\n\nWant me to pick one?`,
    expectedReplies: [
      { pattern: 'yes', respond: () => ({ text: `🎬 **${pickRandom()}** it is. Somebody make popcorn!` }) },
      ...moviesByMood.slice(0, -1).map(([pattern]) => ({ pattern, respond: suggestMovie })),
      {
        pattern: 'more',
        // The words follow the rows above, and each matches its own: after “scary” at index 2
        // comes “family”, and after “any” comes “happy” again.
        respond: () => suggestMovie(['happy', 'sad', 'scary', 'family', 'any'][(moodIndex + 1) % 5]!),
      },
    ],
  }
}
