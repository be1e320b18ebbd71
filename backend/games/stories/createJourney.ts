/*
 * Turns the texts of one adventure into a complete branching story with a companion. The scenes
 * follow one line from the start through the danger and the secret to the prize, and only the last
 * choice splits into three endings. Earlier choices don't change the route: each teaches one of
 * two words, and later scenes pick their lines by the word that was learned. Reply patterns are
 * fixed, except for the two items, whose patterns are derived from their names.
 */
import { type Story, shortName } from '../Story'
import type { VoiceName } from '../voices/TextToSpeech'

/** Texts for a short adventure. Its three chapters have the same structure for all journeys. */
export interface Journey {
  /** Images of the second and third chapter, named after a place and a time of day. */
  backgrounds: [string, string]
  /** Place and time at the beginning. */
  opening: string
  /**
   * Full name, shown in the cast. Narrator lines and the reply “Give it to …” use its short form,
   * while the pattern of that reply is fixed and doesn't depend on the name.
   */
  companion: string
  /**
   * Belongs to the companion, the only member of the cast. The danger, the deeds and the prize are
   * narrator texts without a speaker.
   */
  voice: VoiceName
  /** The companion's request. */
  plea: string
  /** Two items to choose from, each with its use in the second scene. */
  items: [name: string, deed: string][]
  /**
   * Narrator text that follows the deed of the chosen item. The fixed lines after it speak of an
   * “it” that comes closer, can be heard breathing and looks away for a moment, so the danger
   * should be something to which all of that can apply.
   */
  danger: string
  /** Something that the companion has kept secret. */
  secret: string
  /** The item that the players are looking for. */
  prize: string
}

/** Matches any word except short and common ones: "ice", "axe" or "initials" for "an ice axe with initials". */
const wordPattern = (text: string) =>
  new RegExp(text.match(/\b(?!(?:the|can|one|with)\b)\w{3,}/g)!.join('|'), 'i')

/**
 * Expects at least one word in each item name that wordPattern accepts. If there is none, match
 * returns null and the call to join throws, because the exclamation mark only silences the type
 * checker. The two names should also have no accepted word in common, as it would end up in both
 * patterns and no longer tell the items apart.
 */
export function createJourney(
  id: string,
  { backgrounds, opening, companion, voice, plea, items, danger, secret, prize }: Journey,
): Story {
  // The type allows a list of any length, but exactly two items are used. The cast checks nothing
  // at runtime: with fewer than two, the destructuring throws, and further ones are ignored. Names
  // are inserted after “Take”, so they bring their own article: “an ice axe” becomes “Take an ice
  // axe”.
  const [[first, firstDeed], [second, secondDeed]] = items as [[string, string], [string, string]]
  // Shortens the prize for the sentence “The … has a new keeper”, which brings its own article. “a
  // silver bell, no bigger than a thumb” loses “a ” at the start and everything from the comma on,
  // which leaves “silver bell”. The g flag is needed because these are two separate matches. Only
  // a lowercase article is removed. The third chapter shows the prize in full.
  const prizeName = prize.replace(/^(?:an?|the) |,.*/g, '')
  // Used in narrator lines, where the full name from the cast could be too long or formal.
  const friend = shortName(companion)
  // The parameter opening hides the journey's own opening inside this function, so the first
  // chapter has to pass that one explicitly. Without a scene the background is the image named
  // after the id, which is also the companion's face.
  const chapter = (name: string, opening: string, music: string, scene = id) => ({
    chapter: { name, opening, background: `${scene}.webp`, music },
  })
  // What was learned has to last beyond the next scene: “friends” and “alone” are taught in the
  // secret scene and used both in the prize scene and in the taken ending. Each pair of words
  // comes from two replies to the same question, so one of the two lines applies. The danger scene
  // opens no chapter, which is why four scenes before the endings make only three chapters. In the
  // secret scene the lookahead after “stay” keeps “stay silent” away from the friendly reply, so
  // that it matches only the wordless one.
  return {
    cast: { friend: { name: companion, face: `${id}.webp`, voice } },
    chatCharacter: 'friend',
    scenes: {
      start: {
        beats: [
          chapter('Chapter 1 · The Way In', opening, 'wander.mp3'),
          { by: 'friend', says: plea },
          `There is only time to grab one thing: ${first}, or ${second}. Which one, {player}?`,
        ],
        replies: [
          { text: `Take ${first}`, pattern: wordPattern(first), nextScene: 'danger', learn: 'first' },
          { text: `Take ${second}`, pattern: wordPattern(second), nextScene: 'danger', learn: 'second' },
        ],
        offTopicTexts: [
          `${friend} nods, but keeps an eye on the way ahead. One thing, and then you have to go.`,
        ],
      },
      danger: {
        beats: [
          { invitation: 'portrait' },
          { knowing: 'first', tell: firstDeed },
          { knowing: 'second', tell: secondDeed },
          danger,
          `${friend} looks at you. It isn’t a question of strength.`,
        ],
        replies: [
          { text: 'Go first', pattern: /first|ahead|lead|forward|run/i, nextScene: 'secret', learn: 'brave' },
          {
            text: 'Wait, and watch closely',
            pattern: /wait|watch|look|hide|listen/i,
            nextScene: 'secret',
            learn: 'careful',
          },
        ],
        offTopicTexts: ['It comes closer while you do that. You can hear it breathing, unless that’s you.'],
      },
      secret: {
        beats: [
          chapter(
            'Chapter 2 · The Secret',
            'Once the danger is behind you, it’s very quiet.',
            'deep.mp3',
            backgrounds[0],
          ),
          { invitation: 'friends' },
          {
            knowing: 'brave',
            tell: 'You were so fast that it never learned your name. Your knees are only noticing now.',
          },
          {
            knowing: 'careful',
            tell: 'You saw the one moment when it looked away, and you took it. Nobody was hurt.',
          },
          { by: 'friend', says: secret },
        ],
        replies: [
          {
            text: 'Stay by their side',
            pattern: /forgive|fine|understand|trust|okay|side|together|stay(?! silent| quiet)/i,
            nextScene: 'prize',
            learn: 'friends',
          },
          {
            text: 'Go on without a word',
            pattern: /without|silent|word|angry|leave/i,
            nextScene: 'prize',
            learn: 'alone',
          },
        ],
        offTopicTexts: [`“I know,” says ${friend}. “But what now?”`],
      },
      prize: {
        beats: [
          chapter('Chapter 3 · The Last Door', `And there it is: ${prize}.`, 'storm.mp3', backgrounds[1]),
          { knowing: 'friends', tell: `${friend} stands so close to you that your shoulders touch.` },
          { knowing: 'alone', tell: `${friend} has stayed ten steps behind. It feels farther.` },
          'Only one of you can have it, and only once. Behind you the way in begins to close.',
        ],
        replies: [
          { text: 'Take it', pattern: /take|grab|mine|have/i, nextScene: 'taken' },
          { text: `Give it to ${friend}`, pattern: /leave|give|friend|share/i, nextScene: 'given' },
          { text: 'Let it stay where it belongs', pattern: /stay|belong|nobody|let it/i, nextScene: 'left' },
        ],
        offTopicTexts: ['Dust trickles from above. The strip of light is no wider than a hand.'],
      },
      taken: {
        beats: [
          'It is lighter than you thought, and it knows you at once.',
          {
            knowing: 'friends',
            tell: { by: 'friend', says: 'It suits you. Come on, before I get jealous.' },
          },
          {
            knowing: 'alone',
            tell: `When you turn around, nobody is there. ${friend} held the way open, and left.`,
          },
          `**Ending: The one who dared.** The ${prizeName} has a new keeper. Thank you for playing, {players}.`,
        ],
      },
      given: {
        beats: [
          { by: 'friend', says: 'Me? Nobody has ever … Wait. Hold my hand. I think it works for two.' },
          '**Ending: For two.** It did. Thank you for playing, {players}.',
        ],
      },
      left: {
        beats: [
          'You close the door again, from the outside. For a moment everything holds its breath, and then, very quietly, it thanks you.',
          '**Ending: The secret keeper.** Some things are only whole where they belong. Thank you for playing, {players}.',
        ],
      },
    },
  }
}
