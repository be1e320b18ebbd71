import type { Workshop } from './makeProduct'
import { shuffled } from './pictures/chance'
import type { Scene } from './Scene'

interface Riddle {
  question: string
  /** The right one first. */
  options: [string, string, string, string]
}

interface Field {
  about: RegExp
  riddles: Riddle[]
}

const riddle = (question: string, ...options: Riddle['options']): Riddle => ({ question, options })

const fields: Field[] = [
  {
    about: /animal|pet|zoo|nature/i,
    riddles: [
      riddle('How many hearts does an octopus have?', 'Three', 'One', 'Two', 'Eight'),
      riddle('What is a group of flamingos called?', 'A flamboyance', 'A parade', 'A blush', 'A chorus'),
      riddle(
        'Whose fingerprints look almost like ours?',
        'The koala’s',
        'The cat’s',
        'The otter’s',
        'The sloth’s',
      ),
      riddle('What color is a polar bear’s skin?', 'Black', 'White', 'Pink', 'Gray'),
      riddle('Which bird can fly backward?', 'The hummingbird', 'The owl', 'The swift', 'The parrot'),
    ],
  },
  {
    about: /space|planet|star|moon|astronom/i,
    riddles: [
      riddle('On which planet is a day longer than a year?', 'Venus', 'Mercury', 'Mars', 'Neptune'),
      riddle('How long does sunlight take to reach us?', 'About 8 minutes', 'A second', 'An hour', 'A day'),
      riddle('Which planet is lighter than water?', 'Saturn', 'Mars', 'Earth', 'Venus'),
      riddle('How many moons does Mars have?', 'Two', 'None', 'One', 'Twelve'),
      riddle('What is the Sun?', 'A star', 'A planet', 'A comet', 'A moon'),
    ],
  },
  {
    about: /food|cook|eat|kitchen|drink/i,
    riddles: [
      riddle('Which nut is marzipan made of?', 'Almonds', 'Walnuts', 'Hazelnuts', 'Cashews'),
      riddle(
        'Which of these is a berry to a botanist?',
        'The banana',
        'The strawberry',
        'The raspberry',
        'The cherry',
      ),
      riddle('Where does saffron come from?', 'A crocus', 'A root', 'A seed', 'A tree'),
      riddle('Which city does the croissant’s ancestor come from?', 'Vienna', 'Paris', 'Brussels', 'Milan'),
      riddle('What makes bread rise?', 'Yeast', 'Salt', 'Flour', 'Butter'),
    ],
  },
  {
    about: /music|song|film|movie|pop/i,
    riddles: [
      riddle('How many keys does a piano have?', '88', '64', '76', '100'),
      riddle('Who wrote “The Four Seasons”?', 'Vivaldi', 'Mozart', 'Bach', 'Chopin'),
      riddle('Which of these has the most strings?', 'The harp', 'The violin', 'The guitar', 'The cello'),
      riddle('How many frames a second do movies usually have?', '24', '12', '48', '100'),
      riddle('How many lines does a musical staff have?', 'Five', 'Four', 'Six', 'Seven'),
    ],
  },
  {
    about: /./,
    riddles: [
      riddle(
        'Which river flows through four capital cities?',
        'The Danube',
        'The Nile',
        'The Rhine',
        'The Amazon',
      ),
      riddle('Which city is on two continents?', 'Istanbul', 'Athens', 'Cairo', 'Lisbon'),
      riddle('How many bones does an adult have?', '206', '106', '306', '406'),
      riddle('Which metal is liquid at room temperature?', 'Mercury', 'Iron', 'Silver', 'Tin'),
      riddle('What’s the smallest country in the world?', 'Vatican City', 'Monaco', 'Malta', 'San Marino'),
    ],
  },
]

const letters = 'abcd'

/** Five questions to everybody. Whoever replies with letters hears how many were right. */
export async function askQuiz(scene: Scene, { expectations }: Workshop, topic: string): Promise<void> {
  const { riddles } = fields.find(({ about }) => about.test(topic || 'anything'))!
  const asked = shuffled(riddles, Math.random).map(({ question, options }) => {
    const order = shuffled(options, Math.random)
    return { question, order, right: letters[order.indexOf(options[0])]! }
  })
  const solution = asked.map(({ right }) => right).join('')
  const check = {
    isForAll: true as const,
    words:
      /^(?:(?:\d\s*[.):]?\s*)?[a-d](?![a-z])[\s,;]*){5}$|^[a-d]{5}$|^(?:answers?|solution|we give up)[.!?]*$/i,
    async play(next: Scene) {
      // The others may still want to try.
      expectations.expect(scene.question, [check])
      const given = next.question.text.toLowerCase().replace(/[^a-d]/g, '')
      const isTry = given.length === 5 && !/[a-d]{2}[^a-d\s]/i.test(next.question.text)
      const count = [...given].filter((letter, i) => letter === solution[i]).length
      const list = asked.map(({ order, right }, i) => `${i + 1}. **${order[letters.indexOf(right)]}**`)
      await next.think()
      await next.stream(
        isTry
          ? `${count} out of 5${count > 3 ? '! 🎉' : '.'} ${count === 5 ? 'Perfect!' : 'Say *“answers”* once everybody has tried.'}`
          : `Here they are:\n\n${list.join('\n')}`,
      )
    },
  }
  const lines = asked.map(
    ({ question, order }, i) =>
      `**${i + 1}. ${question}**  \n${order.map((option, at) => `${letters[at]})\u00a0${option}`).join('\u00a0· ')}`,
  )
  await scene.think()
  await scene.stream(
    `Five questions, no cheating! 🤓\n\n${lines.join('\n\n')}\n\nReply with five letters, like *“a c b d a”*.`,
  )
  expectations.expect(scene.question, [check])
}
