import type { VoiceName } from './voices/TextToSpeech'

/** One step of a scene. The narrator tells plain strings. */
export type Beat =
  | string
  /** A character of the story speaks. */
  | { by: string; says: string }
  | { chapter: Chapter }
  | { sound: string }
  /** Fills the screen for a moment. An image then stays as the room's background. */
  | { picture: string }
  /** The still image replaces the video if the host can't pay for it. */
  | { film: string; still: string }
  /** If there is only one player, suggests inviting friends or adding a portrait for the story. */
  | { invitation: 'friends' | 'portrait' }
  /** Only told if the players have learned this or, with a leading "!", if they haven't. */
  | { knowing: string; tell: Beat }

export interface Chapter {
  name: string
  /** Read out before the chapter begins. */
  opening: string
  background: string
  music: string
}

export interface Reply {
  /** Suggested to the players. */
  text: string
  /** Matches other ways to say `text`. */
  pattern: RegExp
  nextScene: string
  /** Something that the players know or own from now on. */
  learn?: string
  /** Something the players must have learned (see `learn`), or "company": several players. */
  requires?: string
}

export interface Scene {
  beats: Beat[]
  /** Undefined at the end of the story. */
  replies?: Reply[]
  /** Told one after another when the players do something else. */
  offTopicTexts?: string[]
}

/** In its texts, "{player}" is the player who acted last, and "{players}" are all players. */
export interface Story {
  cast: Record<string, { name: string; face: string; voice: VoiceName }>
  /** The character who answers small talk. If undefined, the narrator does. */
  chatCharacter?: string
  /** Things that the chat character knows when players ask about them. */
  lore?: { pattern: RegExp; says: string }[]
  /** The story begins with the first one. */
  scenes: Record<string, Scene>
}

/** "Corin" instead of "Corin, the diver". */
export const shortName = (name: string): string => name.split(',')[0]!

export const meetsCondition = (memory: readonly string[], condition = ''): boolean =>
  condition === '' ||
  (condition.startsWith('!') ? !memory.includes(condition.slice(1)) : memory.includes(condition))

export const availableReplies = ({ replies = [] }: Scene, memory: readonly string[]): Reply[] =>
  replies.filter(({ requires }) => meetsCondition(memory, requires))

/** Finds the reply that a player means. Undefined if the text matches none, or several equally well. */
export function matchReply(text: string, replies: readonly Reply[]): Reply | undefined {
  // Ignore clauses with a negation.
  const affirmativeText = splitClauses(text)
    .filter((clause) => !/\b(?:(?:do|wo|would|should|ca)nt|cannot|not|never|ever)\b/.test(clause))
    .join(' ')
  const suggestedReply = replies.find((reply) => affirmativeText.includes(splitClauses(reply.text).join(' ')))
  if (suggestedReply) return suggestedReply
  const scores = replies.map((reply) => ({ reply, hits: matchWords(affirmativeText, reply.pattern).size }))
  const maxHits = Math.max(0, ...scores.map(({ hits }) => hits))
  const bestMatches = scores.filter(({ hits }) => hits === maxHits)
  // Ambiguous texts match nothing.
  return maxHits > 0 && bestMatches.length === 1 ? bestMatches[0]!.reply : undefined
}

/** Matches whole words, including plurals and verb forms. */
const matchWords = (text: string, pattern: RegExp) =>
  new Set(text.match(new RegExp(`(?<!\\p{L})(?:${pattern.source})(?=(?:s|es|d|ed|ing)?(?!\\p{L}))`, 'giu')))

/** In lowercase and without punctuation. */
const splitClauses = (text: string): string[] =>
  text
    .toLowerCase()
    .replace(/\s+/g, ' ')
    .split(/[,.;:!?…—]| [-–] /)
    .map((clause) => clause.replace(/[^\p{L}\p{N} ]/gu, '').trim())
    .filter(Boolean)
