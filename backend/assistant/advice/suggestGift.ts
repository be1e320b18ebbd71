/*
 * Gives gift ideas at three budgets, asks what the person likes, and answers the reply with a
 * second set of ideas headed by that interest.
 */
import type { AssistantReply } from '../AssistantReply'

/**
 * An empty reply brings the same ideas and question again. `suggestGiftFor` can be declared
 * further down, because it isn’t called before a reply arrives.
 */
export const suggestGift = (): AssistantReply => ({
  text: 'The best **gifts** show that you were paying attention. Three ideas for different budgets:\n\n- **Under $20**: a framed photo of a night you shared, with the date on the back\n- **Around $50**: a cooking or pottery class, with the date already booked\n- **Together**: one big thing from everybody, like the headphones they keep looking at',
  followUpQuestion: 'What do they like doing? That’ll help me narrow it down.',
  expectedReplies: [{ respond: (reply) => (reply ? suggestGiftFor(reply) : suggestGift()) }],
})

/** "She likes hiking" */
const suggestGiftFor = (reply: string): AssistantReply => ({
  text: `**${reply.charAt(0).toUpperCase()}${reply.slice(1).replace(/[.!\s]+$/, '')}**? That helps:\n\n- **Under $20**: the little extra that nobody buys for themselves\n- **Around $50**: an hour with somebody who’s really good at it\n- **Together**: a whole day of it with all of you, on a date that’s already set`,
})
