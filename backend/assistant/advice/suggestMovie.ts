import { type AssistantReply, moreRequest } from '../AssistantReply'
import { yes } from '../languages/yesNo'

const moviesByMood: [words: RegExp, films: string[]][] = [
  [/funn|comed|laugh|light|happy/i, ['Some Like It Hot', 'Paddington 2', 'The Grand Budapest Hotel']],
  [/sad|cry|romantic|romance|love|feel/i, ['Before Sunrise', 'Amélie', 'Past Lives']],
  [/scar|horror|creepy|thrill|tense|suspense/i, ['Rear Window', 'Get Out', 'Alien']],
  [/kid|child|famil|animat/i, ['My Neighbor Totoro', 'Coco', 'The Iron Giant']],
  [/./, ['Ocean’s Eleven', 'Spirited Away', 'Knives Out']],
]

export function suggestMovie(question: string): AssistantReply {
  const at = moviesByMood.findIndex(([words]) => words.test(question))
  const [, films] = moviesByMood[at]!
  const choose = () => films[Math.floor(Math.random() * films.length)]!
  return {
    text: `Three you won’t regret:\n\n${films.map((film) => `- **${film}**`).join('\n')}\n\nWant me to pick one?`,
    expectedReplies: [
      { pattern: yes, respond: () => ({ text: `🎬 **${choose()}** it is. Somebody make popcorn!` }) },
      ...moviesByMood.slice(0, -1).map(([pattern]) => ({ pattern, respond: suggestMovie })),
      {
        pattern: moreRequest,
        respond: () => suggestMovie(['happy', 'sad', 'scary', 'family', ''][(at + 1) % 5]!),
      },
    ],
  }
}
