/*
 * Answers a player whose message chooses none of the ways on, and offers messages a player could
 * send instead. An answer is sought from the particular to the general: the story's own lore, then
 * the first fitting entry of a table of common talk, then lines that fit anything. A talker's
 * answer is an object with `by` and `says`, the narrator's a plain string. Nothing is remembered
 * between calls: the `turn` passed in is all that varies the lines. "{player}" is still in the
 * text that is returned.
 */
import { type Beat, type Reply, replyMeantBy, type Story, shortName } from './Story'

/** What players often write that decides nothing, and what one can say to it in any story. */
interface Talk {
  /**
   * Without a `g` flag, because these expressions live as long as the module, and with it each
   * `test` would start where the last match ended. The word boundaries keep "hit" from being found
   * in "white". An expression with a range of emoji needs `u`: without it the range is read as
   * halves of characters and is a syntax error.
   */
  words: RegExp
  /** By the one in the story who talks with the players; "{me}" is their name. */
  says?: readonly string[]
  /** By the narrator. */
  tells?: readonly string[]
}

const talks: readonly Talk[] = [
  {
    words: /^shows a picture$/i,
    says: [
      'Let me see. … Oh. Is that you, {player}? You look like somebody people tell things to.',
      'Keep that safe, {player}. Pictures are worth more than maps on a night like this.',
    ],
  },
  {
    words: /\b(stupid|idiot|dumb|hate you|shut up|ugly|fool)\b/i,
    says: [
      'I’ve been called worse, {player}, and by nicer people.',
      'Noted. You may say that again when we’re through with this.',
    ],
  },
  {
    words: /\b(kill|hit|punch|attack|fight|shoot|stab|strangle|smash|throw)\b/i,
    tells: [
      '{player} lifts a hand, and nothing here is impressed by it. That’s almost worse than a fight.',
      'For a moment it looks as if {player} would really do it. Then the moment is over, and everybody is a little relieved.',
    ],
  },
  {
    words: /\b(go home|go back|leave here|quit|give up|run away|escape|i’m out|i'm out)\b/i,
    says: [
      'You can go, {player}. The way back is exactly where you left it. … You’re still here. I thought so.',
      'Leaving is easy. I’ve done it a lot. It’s the next morning that’s hard.',
    ],
  },
  {
    words: /\b(scared|afraid|scary|creepy|fear|frightened|help me|terrified)\b/i,
    says: [
      'I’m afraid, too, {player}. Let’s take turns. You first, then me.',
      'Good. People who are afraid look where they’re going.',
    ],
  },
  {
    words: /\b(ha(ha)+|he(he)+|lol|lmao|rofl|funny|joke)\b|[😀-😆😂🤣]/iu,
    says: [
      'You laugh like somebody who doesn’t know what’s coming, {player}. Please don’t stop.',
      'It’s funnier if you survive it. I’ve tried both.',
    ],
  },
  {
    words: /\b(thanks?|thank you|thx|cheers)\b/i,
    says: [
      'Don’t thank me yet, {player}. Thank me when it’s over, if you still want to.',
      'You’re welcome. Nobody has said that to me in a while.',
    ],
  },
  {
    words: /\b(love|beautiful|lovely|sweet|gorgeous|amazing|awesome|wonderful|like you)\b|[😍🥰❤]/iu,
    says: [
      'Careful, {player}. Keep that up, and I’ll start to like you.',
      'That was kind. I’ll put it in my pocket, for later.',
    ],
  },
  {
    words: /\b(who are you|your name|who is this|who’s this)\b/i,
    says: ['I’m {me}. And you’re {player}. Now neither of us can say we didn’t know.'],
  },
  {
    words: /\bhow are you\b|\bhow do you (do|feel)\b/i,
    says: [
      'Ask me again in an hour, {player}. Then I’ll know.',
      'Better, now that somebody’s asked. Don’t let it distract you.',
    ],
  },
  {
    words: /^\W*(hi+|hello|hey+|hallo|hola|salut|good (morning|evening|night|day)|greetings)\b/i,
    says: [
      'Hello, {player}. You start at the beginning. I like that.',
      'And a good evening to you, {player}. Now it’s official.',
    ],
  },
  {
    words: /\bwhy\b/i,
    says: [
      'Why? I’ll tell you when it’s over. By then I’ll have thought of a good reason.',
      'If I knew why, {player}, I’d sleep better.',
    ],
  },
  {
    words: /\?\s*$/,
    says: [
      'Good question, {player}. I was hoping nobody would ask.',
      'I know half of the answer. The other half lies ahead of us.',
      'Ask me something easier, {player}. My age, for example.',
      'You’ll find out soon enough. I’d hate to miss the look on your face.',
    ],
  },
  {
    words: /\b(look|search|examine|inspect|explore|investigate|check|touch)\b/i,
    tells: [
      '{player} takes a closer look, and gets the feeling that something is looking back.',
      'There is more to see here than you’d think, and {player} has seen it now. That may come in handy later.',
    ],
  },
  {
    words: /\b(sing|dance|play|whistle|hum|music|song)\b/i,
    tells: [
      'For a moment there is something like music here. It changes nothing, and it does everybody good.',
      '{player} is better at this than anybody would have thought. Somewhere, something listens, and keeps time.',
    ],
  },
  {
    words: /\b(wait|nothing|sleep|sit|rest|silence|quiet)\b|^[\W\d]*$/i,
    tells: [
      'Nobody says anything for a while. It’s the kind of silence in which things make up their minds.',
      '{player} waits. So does everything else.',
    ],
  },
]

const anything: readonly string[] = [
  'Hm. I’ll have to think about that, {player}. But not now.',
  'Nobody has ever said that to me. I’m not sure yet if I’m glad.',
  'That’s one way to see it, {player}. Keep it. We may need it.',
  'Say that again later, when there’s less at stake. I’d like to write it down.',
  'You’re a strange one, {player}. I mean that as a compliment.',
  'I had an uncle who talked like that. He got further than any of us.',
]

/**
 * Used only when the story has no talker and no entry fits. These are the only lines here that
 * quote the player.
 */
const narrated: readonly string[] = [
  '“{said}” The words hang in the air for a while, as if they wanted to see what {player} does next.',
  '“{said}” It isn’t what anybody here expected, and that alone is worth something.',
  'For a moment the story holds its breath, and watches {player}.',
]

const afterthoughts = [
  'I’ve got a good feeling about this.',
  'Don’t ask me why.',
  'Quick, before I change my mind.',
  'What could possibly go wrong?',
]
/**
 * Sent back as messages, these find an entry in the table if there is a talker and no lore fits:
 * "Wait" meets the one for silence, "who are you" the one for names.
 */
const hesitations = [
  'Wait. Something about this isn’t right.',
  'Before we go on: who are you, really?',
  'I need a moment. Does anybody else hear that?',
  'Let me take a closer look first.',
]

/** What a player could write: the ways on, said as a person says them, and, if one decides nothing here, a hesitation. */
export function inOwnWords(replies: readonly Reply[], turn: number): string[] {
  // The index is added to `turn` so that two replies offered together end differently: at turn 3
  // they take the fourth afterthought and, by wrapping around, the first.
  const said = replies.slice(0, 2).map(({ text }, index) => {
    // A closing quotation mark counts as an end, as the sentence inside it brings its own.
    const isWhole = /[.!?”]$/.test(text)
    return `${text}${isWhole ? '' : '.'} ${afterthoughts[(turn + index) % afterthoughts.length]}`
  })
  // Compared with all the replies, not just the two offered above, so a hesitation can't choose a
  // way on by accident.
  const open = hesitations.filter((text) => !replyMeantBy(text, replies))
  // With nothing left, the remainder of a division by zero would be no index at all, so the
  // hesitation is left out.
  return [...said, ...(open.length > 0 ? [open[turn % open.length]!] : [])]
}

/**
 * The answer to what a player has written beside the point: `meant` in English, `said` in their own words. `turn` counts
 * such answers, so that the same words aren't said twice in a row.
 */
export function improvise(
  { cast, talker, lore = [] }: Story,
  meant: string,
  said: string,
  turn: number,
): Beat {
  // A talker who is missing from the cast counts as none, which keeps the lookup of the name below
  // from failing.
  const by = talker && cast[talker] ? talker : undefined
  const pick = (lines: readonly string[]) => lines[turn % lines.length]!
  // The player's words go in through a function because a replacement string would give a meaning
  // to signs such as "$&" in them.
  const fill = (text: string) =>
    text.replaceAll('{said}', () => said).replaceAll('{me}', by ? shortName(cast[by]!.name) : '')
  // Lore comes before the common talk, so a story can have its own answer to words that the table
  // knows, too. Without a talker a match here is dropped, and the search goes on.
  const known = lore.find(({ words }) => words.test(meant))
  if (known && by) return { by, says: fill(known.says) }

  // Entries that nobody could voice are passed over inside the search, not after it, so that a
  // later one can still fit.
  const talk = talks.find(({ words, tells }) => (by || tells) && words.test(meant))
  if (talk?.tells) return fill(pick(talk.tells))
  // Without a talker no entry can be left at this point, as it would have needed `tells` and been
  // answered above.
  return by ? { by, says: fill(pick(talk?.says ?? anything)) } : fill(pick(narrated))
}
