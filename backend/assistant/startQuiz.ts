import { escapeMarkdown } from './escapeMarkdown'
import type { AssistantState } from './makeProduct'
import { shuffle } from './pictures/seededRandom'
import type { ReplyContext } from './ReplyContext'

interface QuizQuestion {
  question: string
  /** The correct answer comes first. */
  options: [string, string, string, string]
}

interface QuizCategory {
  pattern: RegExp
  questions: QuizQuestion[]
}

const quizQuestion = (question: string, ...options: QuizQuestion['options']): QuizQuestion => ({
  question,
  options,
})

const quizCategories: QuizCategory[] = [
  {
    pattern: /animal|pet|zoo|nature/i,
    questions: [
      quizQuestion('How many hearts does an octopus have?', 'Three', 'One', 'Two', 'Eight'),
      quizQuestion(
        'What is a group of flamingos called?',
        'A flamboyance',
        'A parade',
        'A blush',
        'A chorus',
      ),
      quizQuestion(
        'Whose fingerprints look almost like ours?',
        'The koala’s',
        'The cat’s',
        'The otter’s',
        'The sloth’s',
      ),
      quizQuestion('What color is a polar bear’s skin?', 'Black', 'White', 'Pink', 'Gray'),
      quizQuestion('Which bird can fly backward?', 'The hummingbird', 'The owl', 'The swift', 'The parrot'),
    ],
  },
  {
    pattern: /space|planet|star|moon|astronom/i,
    questions: [
      quizQuestion('On which planet is a day longer than a year?', 'Venus', 'Mercury', 'Mars', 'Neptune'),
      quizQuestion(
        'How long does sunlight take to reach us?',
        'About 8 minutes',
        'A second',
        'An hour',
        'A day',
      ),
      quizQuestion('Which planet is lighter than water?', 'Saturn', 'Mars', 'Earth', 'Venus'),
      quizQuestion('How many moons does Mars have?', 'Two', 'None', 'One', 'Twelve'),
      quizQuestion('What is the Sun?', 'A star', 'A planet', 'A comet', 'A moon'),
    ],
  },
  {
    pattern: /food|cook|eat|kitchen|drink/i,
    questions: [
      quizQuestion('Which nut is marzipan made of?', 'Almonds', 'Walnuts', 'Hazelnuts', 'Cashews'),
      quizQuestion(
        'Which of these is a berry to a botanist?',
        'The banana',
        'The strawberry',
        'The raspberry',
        'The cherry',
      ),
      quizQuestion('Where does saffron come from?', 'A crocus', 'A root', 'A seed', 'A tree'),
      quizQuestion(
        'Which city does the croissant’s ancestor come from?',
        'Vienna',
        'Paris',
        'Brussels',
        'Milan',
      ),
      quizQuestion('What makes bread rise?', 'Yeast', 'Salt', 'Flour', 'Butter'),
    ],
  },
  {
    pattern: /music|song|film|movie|pop/i,
    questions: [
      quizQuestion('How many keys does a piano have?', '88', '64', '76', '100'),
      quizQuestion('Who wrote “The Four Seasons”?', 'Vivaldi', 'Mozart', 'Bach', 'Chopin'),
      quizQuestion(
        'Which of these has the most strings?',
        'The harp',
        'The violin',
        'The guitar',
        'The cello',
      ),
      quizQuestion('How many frames a second do movies usually have?', '24', '12', '48', '100'),
      quizQuestion('How many lines does a musical staff have?', 'Five', 'Four', 'Six', 'Seven'),
    ],
  },
  {
    pattern: /./,
    questions: [
      quizQuestion(
        'Which river flows through four capital cities?',
        'The Danube',
        'The Nile',
        'The Rhine',
        'The Amazon',
      ),
      quizQuestion('Which city is on two continents?', 'Istanbul', 'Athens', 'Cairo', 'Lisbon'),
      quizQuestion('How many bones does an adult have?', '206', '106', '306', '406'),
      quizQuestion('Which metal is liquid at room temperature?', 'Mercury', 'Iron', 'Silver', 'Tin'),
      quizQuestion(
        'What’s the smallest country in the world?',
        'Vatican City',
        'Monaco',
        'Malta',
        'San Marino',
      ),
    ],
  },
]

const optionLetters = 'abcd'

/** Posts five questions for the whole group. Anyone who replies with five letters is told how many are correct. */
export async function startQuiz(
  context: ReplyContext,
  { expectedReplies }: AssistantState,
  topic: string,
): Promise<void> {
  const { questions } = quizCategories.find(({ pattern }) => pattern.test(topic || 'anything'))!
  const shuffledQuestions = shuffle(questions, Math.random).map(({ question, options }) => {
    const shuffledOptions = shuffle(options, Math.random)
    return { question, shuffledOptions, correctLetter: optionLetters[shuffledOptions.indexOf(options[0])]! }
  })
  const solution = shuffledQuestions.map(({ correctLetter }) => correctLetter).join('')
  const answerMatcher = {
    anyoneCanAnswer: true as const,
    pattern:
      /^(?:(?:\d\s*[.):]?\s*)?[a-d](?![a-z])[\s,;]*){5}$|^[a-d]{5}$|^(?:answers?|solution|we give up)[.!?]*$/i,
    async run(next: ReplyContext) {
      const { asker, text } = next.question
      const letters = text.toLowerCase().replace(/[^a-d]/g, '')
      const isAttempt = letters.length === solution.length
      const correctCount = [...letters].filter((letter, i) => letter === solution[i]).length
      const solutionLines = shuffledQuestions.map(
        ({ shuffledOptions, correctLetter }, i) =>
          `${i + 1}. **${shuffledOptions[optionLetters.indexOf(correctLetter)]}**`,
      )
      await next.simulateThinking()
      await next.streamMessage(
        isAttempt
          ? `**${escapeMarkdown(asker.usernick ?? asker.username)}**: ${correctCount} out of 5${correctCount > 3 ? '! 🎉' : '.'} ${correctCount === 5 ? 'Perfect!' : 'Say *“answers”* once everybody has tried.'}`
          : `Here they are:\n\n${solutionLines.join('\n')}`,
      )
    },
  }
  const lines = shuffledQuestions.map(
    ({ question, shuffledOptions }, i) =>
      `**${i + 1}. ${question}**  \n${shuffledOptions.map((option, index) => `${optionLetters[index]})\u00a0${option}`).join('\u00a0· ')}`,
  )
  await context.simulateThinking()
  await context.streamMessage(
    `Five questions, no cheating! 🤓\n\n${lines.join('\n\n')}\n\nReply with five letters, like *“a c b d a”*.`,
  )
  expectedReplies.expect(context.question, [answerMatcher])
}
