/*
 * Suggests three films for the mood that a question names and offers to pick one of them at
 * random. A reply that names another mood goes through the same function as a new question.
 */
import { yes } from '../languages/yes'
import { more, type Saying } from '../Saying'

/**
 * The first match wins, so “a funny horror film” brings comedies. The row that matches any
 * character has to stay last.
 */
const shelves: [words: RegExp, films: string[]][] = [
  [/funn|comed|laugh|light|happy/i, ['Some Like It Hot', 'Paddington 2', 'The Grand Budapest Hotel']],
  [/sad|cry|romantic|romance|love|feel/i, ['Before Sunrise', 'Amélie', 'Past Lives']],
  [/scar|horror|creepy|thrill|tense|suspense/i, ['Rear Window', 'Get Out', 'Alien']],
  [/kid|child|famil|animat/i, ['My Neighbor Totoro', 'Coco', 'The Iron Giant']],
  [/./, ['Ocean’s Eleven', 'Spirited Away', 'Knives Out']],
]

export function chooseFilm(question: string): Saying {
  const at = shelves.findIndex(([words]) => words.test(question))
  const [, films] = shelves[at]!
  // Runs when somebody accepts, not when the list is shown.
  const choose = () => films[Math.floor(Math.random() * films.length)]!
  return {
    text: `Three you won’t regret:\n\n${films.map((film) => `- **${film}**`).join('\n')}\n\nWant me to pick one?`,
    next: [
      { words: yes, answer: () => ({ text: `🎬 **${choose()}** it is. Somebody make popcorn!` }) },
      ...shelves.slice(0, -1).map(([words]) => ({ words, answer: chooseFilm })),
      { words: more, answer: () => chooseFilm(['happy', 'sad', 'scary', 'family', ''][(at + 1) % 5]!) },
    ],
  }
}
