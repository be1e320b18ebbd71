/*
 * Turns a handful of texts about one character into a complete branching story. The supplied texts
 * fill fixed slots between lines that are the same for all characters, so they have to read well
 * next to those lines. Control runs from the greeting to the talk, and from there to one of three
 * endings, which have no replies and so end the story. Both replies to the greeting lead to the
 * same scene and differ only in what they teach, which decides the line that opens the talk.
 */
import { type Story, shortName } from '../Story'
import type { VoiceName } from '../voices/TextToSpeech'

/** Texts for a short story about meeting a character. Its three chapters have the same structure for all characters. */
export interface Encounter {
  /** Images of the second and third chapter, named after a place and a time of day. */
  backgrounds: [string, string]
  /**
   * Goes into the cast entry even when isSilent is set, since the character still has spoken beats
   * then.
   */
  voice: VoiceName
  /**
   * Shown as the opening of the first chapter, before the character says a word, so it sets the
   * place and mood.
   */
  opening: string
  /**
   * First line that the character speaks. The oddity follows it directly, so that “Ask about it”
   * refers to the oddity and not to this line.
   */
  greeting: string
  /** Strange detail about the character. */
  oddity: string
  /** Secret that the character shares. */
  confession: string
  /** Something that the character doesn't dare to do. */
  wish: string
  /** Outcome if the player comes along. */
  together: string
  /** Outcome if the character goes alone. */
  alone: string
  /** The character only communicates in writing, so the narrator answers small talk. */
  isSilent?: boolean
}

/**
 * Builds plain data and keeps no state. The id doubles as an image name: “old-captain” gives
 * old-captain.webp, both for the face and for the background of the first chapter.
 */
export function createEncounter(
  id: string,
  name: string,
  { backgrounds, voice, opening, greeting, oddity, confession, wish, together, alone, isSilent }: Encounter,
): Story {
  // Narrator lines and endings use this form, while the cast keeps the full name.
  const friend = shortName(name)
  // Without a fourth argument the background falls back to the character's own image. With
  // “ship-night” it becomes ship-night.webp, so backgrounds are listed without an extension.
  const chapter = (title: string, text: string, music: string, scene = id) => ({
    chapter: { name: title, opening: text, background: `${scene}.webp`, music },
  })
  // When isSilent is true, the spread receives false and adds nothing, so chatCharacter is absent
  // and not merely undefined. The names in nextScene must match the keys of scenes, and those in
  // learn must match a later knowing. In the template strings only the parts with a dollar sign
  // are filled in here; {player} and {players} remain in the result as literal text. The stay
  // ending opens no chapter, so backgrounds[1] is used only by the other two endings.
  return {
    cast: { them: { name, face: `${id}.webp`, voice } },
    ...(!isSilent && { chatCharacter: 'them' }),
    scenes: {
      greeting: {
        beats: [
          chapter('Chapter 1 · A Stranger', opening, 'lamplight.mp3'),
          { by: 'them', says: greeting },
          oddity,
        ],
        replies: [
          { text: 'Ask about it', pattern: /ask|what|why|about|how/i, nextScene: 'talk', learn: 'curious' },
          {
            text: 'Talk about myself first',
            pattern: /myself|i am|im|my name|tell|talk(?= about m)/i,
            nextScene: 'talk',
            learn: 'open',
          },
        ],
        offTopicTexts: [
          `${friend} laughs, not unkindly. You must be new here.`,
          `${friend} waits, in no hurry at all.`,
        ],
      },
      talk: {
        beats: [
          chapter(
            'Chapter 2 · A Friend',
            'It has grown late without either of you noticing.',
            'wander.mp3',
            backgrounds[0],
          ),
          { invitation: 'portrait' },
          {
            knowing: 'curious',
            tell: { by: 'them', says: 'You really look at things. Most people look right past them.' },
          },
          {
            knowing: 'open',
            tell: {
              by: 'them',
              says: 'Most people start by asking for something, {player}. You started by giving something.',
            },
          },
          { by: 'them', says: confession },
          { by: 'them', says: wish },
        ],
        replies: [
          {
            text: 'I’m coming with you',
            pattern: /with you|come|coming|together|help/i,
            nextScene: 'together',
          },
          {
            text: 'You can do it by yourself',
            pattern: /yourself|alone|can do|believe/i,
            nextScene: 'alone',
          },
          {
            text: 'Maybe it’s fine as it is',
            pattern: /fine|as it is|stay|no need|perhaps/i,
            nextScene: 'stay',
          },
        ],
        offTopicTexts: [`${friend} thinks about that for a while, then looks at you. What would you do?`],
      },
      together: {
        beats: [
          chapter('Chapter 3 · The First Step', 'It’s now or never.', 'rails.mp3', backgrounds[1]),
          together,
          { by: 'them', says: 'I’d have turned back at the first corner. You know that, don’t you?' },
          `**Ending: Side by side.** ${friend} will remember you. Thank you for playing, {players}.`,
        ],
      },
      alone: {
        beats: [
          chapter(
            'Chapter 3 · The First Step',
            'You stay behind, and now you’re the one who waits.',
            'deep.mp3',
            backgrounds[1],
          ),
          alone,
          { by: 'them', says: 'You were right. And I was so angry with you, for almost a whole hour!' },
          `**Ending: A little push.** ${friend} has walked differently ever since. Thank you for playing, {players}.`,
        ],
      },
      stay: {
        beats: [
          'The silence that follows is the good kind.',
          {
            by: 'them',
            says: 'Everybody has always told me I have to. You’re the first one who hasn’t. … You know what? Now I almost want to.',
          },
          `**Ending: No hurry.** ${friend} is saving a chair for you. Thank you for playing, {players}.`,
        ],
      },
    },
  }
}
