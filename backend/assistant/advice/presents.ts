/*
 * Gives ideas for presents at three budgets and asks what the person likes. The reply goes to
 * `presentFor`, which names that interest in a second set of ideas and expects no further reply.
 */
import type { Saying } from '../Saying'

export const findPresent = (): Saying => ({
  text: 'The best presents save somebody a decision. Three ideas for different budgets:\n\n- **Under 20**: a framed photo of an evening you shared, with the date on the back\n- **Around 50**: a cooking class or a pottery hour, booked for a real date\n- **Together**: one good thing from everybody, such as the headphones they keep looking at\n\nWhat do they like doing? Then I get closer.',
  next: [{ answer: presentFor }],
})

/** "She likes hiking" */
function presentFor(reply: string): Saying {
  // “She loves to hike.” becomes “hike”. A reply without such a verb is kept, apart from the
  // punctuation at its end.
  const likes = reply
    .replace(/^.*?\b(?:likes?|loves?|enjoys?|into|mad about|fan of)\s+(?:to )?/i, '')
    .replace(/[.!\s]+$/, '')
  return {
    text: `Then let it be something for **${likes}**:\n\n- **Under 20**: the small thing for it that they would never buy for themselves\n- **Around 50**: an hour with somebody who is really good at it\n- **Together**: a whole day of it with all of you, on a date that stands`,
  }
}
