/*
 * Builds a table of days for a trip from the place and the length that a question names. If the
 * place is missing, it asks, then plans again from the question and the reply together, so that a
 * length given earlier still counts. Once there is a plan, a new length rebuilds it for the same
 * place, and a yes hands the place over as a topic for research.
 */
import type { AssistantReply } from '../AssistantReply'

const dayPlans = [
  ['Arrive, long breakfast', 'The old town on foot', 'Dinner by the water'],
  ['A market and a museum', 'Coffee, then nothing', 'Live music'],
  ['A walk with a view', 'Whatever the locals do', 'The place you liked best'],
  ['Out of town by train', 'Swim, or a lazy lunch', 'Cook together'],
  ['Sleep in', 'Last souvenirs', 'One more sunset'],
  ['The other side of town', 'A long lunch', 'A movie, or an early night'],
  ['Breakfast where they know you by now', 'Pack, slowly', 'Home'],
]

const numberWords = ['one', 'two', 'three', 'four', 'five', 'six', 'seven']
/**
 * The count is optional, so “weekend” matches by itself. `replyAsDestination` also uses this to
 * cut the length out of a reply, which turns “Lisbon, 4 days” into “Lisbon”.
 */
const tripLengthPattern = new RegExp(
  `(?:\\bfor )?\\b(?:(\\d+|${numberWords.join('|')}|an?|the|this|next)[ -])?(?:long )?(days?|nights?|weeks?|weekend)\\b`,
  'i',
)

/** "Make it 5 days" */
const newTripLengthPattern = new RegExp(
  `^(?:(?:make it|rather|better|only|just|or|and|for|what about|how about|maybe) )*(?:\\d+|${numberWords.join('|')}) (?:days?|nights?)\\b`,
  'i',
)

function parseDayCount(text: string): number {
  const [, count = '', unit = ''] = tripLengthPattern.exec(text) ?? []
  if (/weekend/i.test(unit)) return 2
  // Stands after the test for “weekend”, which contains “week”. Any number of weeks gives 7, as
  // many days as there are plans.
  if (/week/i.test(unit)) return 7
  if (/^an?$/i.test(count)) return 1
  // “three” is at index 2 and gives 3. A word that isn’t in the list, such as “next”, gives -1 + 1
  // = 0 and so falls back to 3, like a text without a length.
  return Number(count) || numberWords.indexOf(count.toLowerCase()) + 1 || 3
}

/**
 * Looks at the first word of a candidate, which rules out “May”, “my birthday” or “a week”.
 */
const notAPlacePattern =
  /^(?:an?|the|my|our|your|us|me|some|few|it|plan|go|be|do|see|get|next|this|that|january|february|march|april|may|june|july|august|september|october|november|december|spring|summer|autumn|winter|easter|christmas|\w+day|\w*week\w*|days?|tomorrow|tonight)\b/i

/** "Two days in paris" */
function parseDestination(text: string): string | undefined {
  // Skips “go”, since “to go to Rome” would otherwise be taken as one candidate and Rome be lost
  // with it.
  const places = text.matchAll(
    /\b(?:to|in|around|visit|visiting|for|through) (?!go\b)([\p{L}’'-]+(?: [\p{L}’'-]+)*?)(?= (?:for|in|on|next|this|with|from|over|and|please)\b| \d|[?.!,;]|$)/giu,
  )
  // In “two days in May in Paris”, “May” is turned down and “Paris” is next.
  return [...places].map(([, place]) => place!).find((place) => !notAPlacePattern.test(place))
}

/** Plans a trip to the destination and for the number of days in the question. */
export function planTrip(question: string, place = parseDestination(question)): AssistantReply {
  if (!place) {
    return {
      text: tripLengthPattern.test(question)
        ? 'Sure! And where to?'
        : 'Sure! Where to, and for how many days?',
      expectedReplies: [
        {
          // If the reply is only a length, no place is left of it, so the default parameter
          // searches the joined text instead.
          respond: (reply) =>
            planTrip(`${question}, ${reply}`, parseDestination(reply) ?? replyAsDestination(reply)),
        },
      ],
    }
  }
  // Capitalizes words of four letters or more: “isle of skye” becomes “Isle of Skye”.
  const name = place.replace(/(?<![\p{L}’'])\p{Ll}(?=\p{L}{3})/gu, (letter) => letter.toUpperCase())
  // There are no more rows than day plans, so “10 days” shows seven.
  const rows = dayPlans
    .slice(0, Math.max(1, parseDayCount(question)))
    .map((activities, i) => `| **${i + 1}** | ${activities.join(' | ')} |`)
  return {
    text: `**${name}**, with room for surprises:\n\n| Day | Morning | Afternoon | Evening |\n|---|---|---|---|\n${rows.join('\n')}`,
    followUpQuestion: `Want me to write a report about **${name}**: when to go, how to get there and where to stay?`,
    expectedReplies: [
      { pattern: 'yes', respond: () => ({ kind: 'research', topic: name }) },
      { pattern: newTripLengthPattern, respond: (reply) => planTrip(reply, place) },
    ],
  }
}

/** "Lisbon, 4 days" */
const replyAsDestination = (reply: string) =>
  reply
    .replace(tripLengthPattern, '')
    .replace(/^[\s,.]+|[\s,.!]+$/g, '')
    .slice(0, 40) || undefined
