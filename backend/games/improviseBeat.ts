/*
 * Turns a message that matches no reply into a beat of the story, and suggests messages for the
 * player to send. Reactions are looked up in three stages: lore of the story, then a table of
 * common messages, then default lines. If the story has a usable chat character, lines for that
 * character win over the narrator's; otherwise only narrator lines count. The functions keep no
 * state, so the caller has to advance `turn` to get different lines. The placeholder "{player}" is
 * not filled in here.
 */
import { type Beat, matchReply, type Reply, type Story, shortName } from './Story'

/** A common kind of message that doesn't move the story forward, with reactions that fit any story. */
interface Improvisation {
  /**
   * Tested against the English text, not the original. It must not get a `g` flag: `test` would
   * then remember its position between messages and miss matches. Whole words are matched, so
   * "throw" is found, but "throws" is not.
   */
  pattern: RegExp
  /** Said by the story's chat character, whose name is "{me}". */
  characterLines?: readonly string[]
  /** Told by the narrator if there are no character lines, or nobody to say them. */
  narratorLines?: readonly string[]
}

/**
 * Order matters, because the search stops at the first usable entry. "Why are you so stupid?" fits
 * the entries for insults, for "why" and for questions, and gets the reaction to an insult. An
 * entry with only character lines is skipped in a story without a chat character, so the same
 * message then falls through to the narrator's defaults.
 */
const improvisations: readonly Improvisation[] = [
  {
    pattern: /^shows a picture$/i,
    characterLines: [
      'Let me see. … Oh. Is that you, {player}? You look like somebody people tell things to.',
      'Keep that safe, {player}. Pictures are worth more than maps on a night like this.',
    ],
    narratorLines: [
      '{player} holds up a picture. It gets a long look, and then {player} gets one, too.',
      'The picture says enough. {player} puts it away again, carefully.',
    ],
  },
  {
    pattern: /\b(stupid|idiot|dumb|hate you|shut up|ugly|fool)\b/i,
    characterLines: [
      'I’ve been called worse, {player}, and by nicer people.',
      'Noted. You may say that again when we’re through with this.',
    ],
  },
  {
    pattern: /\b(kill|hit|punch|attack|fight|shoot|stab|strangle|smash|throw)\b/i,
    narratorLines: [
      '{player} lifts a hand, and nothing here is impressed by it. That’s almost worse than a fight.',
      'For a moment it looks as if {player} would really do it. Then the moment is over, and everybody is a little relieved.',
    ],
  },
  {
    pattern: /\b(go home|go back|leave here|quit|give up|run away|escape|i’m out|i'm out)\b/i,
    characterLines: [
      'You can go, {player}. The way back is exactly where you left it. … You’re still here. I thought so.',
      'Leaving is easy. I’ve done it a lot. It’s the next morning that’s hard.',
    ],
  },
  {
    pattern: /\b(scared|afraid|scary|creepy|fear|frightened|help me|terrified)\b/i,
    characterLines: [
      'I’m afraid, too, {player}. Let’s take turns. You first, then me.',
      'Good. People who are afraid look where they’re going.',
    ],
  },
  {
    pattern: /\b(ha(ha)+|he(he)+|lol|lmao|rofl|funny|joke)\b|[😀-😆😂🤣]/iu,
    characterLines: [
      'You laugh like somebody who doesn’t know what’s coming, {player}. Please don’t stop.',
      'It’s funnier if you survive it. I’ve tried both.',
    ],
  },
  {
    pattern: /\b(thanks?|thank you|thx|cheers)\b/i,
    characterLines: [
      'Don’t thank me yet, {player}. Thank me when it’s over, if you still want to.',
      'You’re welcome. Nobody has said that to me in a while.',
    ],
  },
  {
    pattern: /\b(love|beautiful|lovely|sweet|gorgeous|amazing|awesome|wonderful|like you)\b|[😍🥰❤]/iu,
    characterLines: [
      'Careful, {player}. Keep that up, and I’ll start to like you.',
      'That was kind. I’ll put it in my pocket, for later.',
    ],
  },
  {
    pattern: /\b(who are you|your name|who is this|who’s this)\b/i,
    characterLines: ['I’m {me}. And you’re {player}. Now neither of us can say we didn’t know.'],
  },
  {
    pattern: /\bhow are you\b|\bhow do you (do|feel)\b/i,
    characterLines: [
      'Ask me again in an hour, {player}. Then I’ll know.',
      'Better, now that somebody’s asked. Don’t let it distract you.',
    ],
  },
  {
    pattern: /^\W*(hi+|hello|hey+|hallo|hola|salut|good (morning|evening|night|day)|greetings)\b/i,
    characterLines: [
      'Hello, {player}. You start at the beginning. I like that.',
      'And a good evening to you, {player}. Now it’s official.',
    ],
  },
  {
    pattern: /\bwhy\b/i,
    characterLines: [
      'Why? I’ll tell you when it’s over. By then I’ll have thought of a good reason.',
      'If I knew why, {player}, I’d sleep better.',
    ],
  },
  {
    pattern: /\?\s*$/,
    characterLines: [
      'Good question, {player}. I was hoping nobody would ask.',
      'I know half of the answer. The other half lies ahead of us.',
      'Ask me something easier, {player}. My age, for example.',
      'You’ll find out soon enough. I’d hate to miss the look on your face.',
    ],
  },
  {
    pattern: /\b(look|search|examine|inspect|explore|investigate|check|touch)\b/i,
    narratorLines: [
      '{player} takes a closer look, and gets the feeling that something is looking back.',
      'There is more to see here than you’d think, and {player} has seen it now. That may come in handy later.',
    ],
  },
  {
    pattern: /\b(sing|dance|play|whistle|hum|music|song)\b/i,
    narratorLines: [
      'For a moment there is something like music here. It changes nothing, and it does everybody good.',
      '{player} is better at this than anybody would have thought. Somewhere, something listens, and keeps time.',
    ],
  },
  {
    pattern: /\b(wait|nothing|sleep|sit|rest|silence|quiet)\b|^[\W\d]*$/i,
    narratorLines: [
      'Nobody says anything for a while. It’s the kind of silence in which things make up their minds.',
      '{player} waits. So does everything else.',
    ],
  },
]

/**
 * For a character when no entry matches. With six lines, turns 0 to 5 go through all of them, and
 * turn 6 starts again.
 */
const defaultCharacterLines: readonly string[] = [
  'Hm. I’ll have to think about that, {player}. But not now.',
  'Nobody has ever said that to me. I’m not sure yet if I’m glad.',
  'That’s one way to see it, {player}. Keep it. We may need it.',
  'Say that again later, when there’s less at stake. I’d like to write it down.',
  'You’re a strange one, {player}. I mean that as a compliment.',
  'I had an uncle who talked like that. He got further than any of us.',
]

/**
 * The fallback when there is no character and no entry matches. Two of the three quote the
 * original text, so the player sees their own words and not the English ones.
 */
const defaultNarratorLines: readonly string[] = [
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
 * Each is tested against the current replies before it is offered, so a new one needs no check by
 * hand against the stories.
 */
const hesitations = [
  'Wait. Something about this isn’t right.',
  'Before we go on: who are you, really?',
  'I need a moment. Does anybody else hear that?',
  'Let me take a closer look first.',
]

/** Messages that a player could send: phrased replies, and a hesitation that matches none of them, if there is one. */
export function suggestPlayerMessages(replies: readonly Reply[], turn: number): string[] {
  // At most two replies are phrased, which with the hesitation makes three suggestions at most.
  // Neighbouring indexes give the two different afterthoughts.
  const phrasedReplies = replies.slice(0, 2).map(({ text }, index) => {
    // Avoids a doubled mark: "Open the door" gets a full stop before the afterthought, "Who’s
    // there?" stays as it is.
    const hasEndMark = /[.!?”]$/.test(text)
    return `${text}${hasEndMark ? '' : '.'} ${afterthoughts[(turn + index) % afterthoughts.length]}`
  })
  // Replies beyond the first two count here as well, since the player could still choose one of
  // those by writing it.
  const neutralHesitations = hesitations.filter((text) => !matchReply(text, replies))
  // The list of hesitations can be empty, and `turn % 0` is NaN, which would put undefined among
  // the suggestions.
  return [
    ...phrasedReplies,
    ...(neutralHesitations.length > 0 ? [neutralHesitations[turn % neutralHesitations.length]!] : []),
  ]
}

/**
 * Reacts to a message that matches no reply. `englishText` includes English keywords. `turn` counts these reactions, so
 * that they don't repeat.
 */
export function improviseBeat(
  { cast, chatCharacter, lore = [] }: Story,
  englishText: string,
  originalText: string,
  turn: number,
): Beat {
  // The key alone is not enough: without an entry in the cast there is no name for "{me}", so the
  // narrator takes over.
  const character = chatCharacter && cast[chatCharacter] ? chatCharacter : undefined
  // Expects a whole `turn` of 0 or more and a list that isn't empty. With two lines, turns 4 and 5
  // give the first and the second; a list of one line repeats itself.
  const pick = (lines: readonly string[]) => lines[turn % lines.length]!
  // A replacer function inserts the player's text literally; in a plain replacement string, "$$"
  // would shrink to "$".
  const fill = (text: string) =>
    text
      .replaceAll('{said}', () => originalText)
      .replaceAll('{me}', character ? shortName(cast[character]!.name) : '')
  // The story's own knowledge goes first, or a general entry such as the one for questions would
  // catch a question about it. It needs a character to say it, so without one the common messages
  // are tried next.
  const loreEntry = lore.find(({ pattern }) => pattern.test(englishText))
  if (loreEntry && character) return { by: character, says: fill(loreEntry.says) }

  // Without a character, an entry is only usable if it has narrator lines. Checking that before
  // the pattern lets the search continue to a later entry that the narrator can tell.
  const improvisation = improvisations.find(
    ({ pattern, narratorLines }) => (character || narratorLines) && pattern.test(englishText),
  )
  // An entry with narrator lines alone leaves `characterLines` undefined, which hands the beat to
  // the narrator even if there is a character. If nothing matched, both defaults are in place, and
  // the presence of a character decides between them.
  const { characterLines, narratorLines = defaultNarratorLines } = improvisation ?? {
    characterLines: defaultCharacterLines,
  }
  return character && characterLines
    ? { by: character, says: fill(pick(characterLines)) }
    : fill(pick(narratorLines))
}
