import type { VoiceName } from './voices/TextToSpeech'

/** One thing that the narrator does; a text is told. */
export type Beat =
  | string
  /** A character of the story speaks. */
  | { by: string; says: string }
  | { chapter: Chapter }
  | { sound: string }
  /** It fills the room for a moment; a picture then stays as its background. */
  | { picture: string }
  | { film: string; still: string }
  /** Whoever plays alone is reminded of their friends, or that the story could show them. */
  | { invitation: 'friends' | 'portrait' }
  /** Only told to those who have learnt this on their way, or, with "!" before it, to those who haven't. */
  | { knowing: string; tell: Beat }

export interface Chapter {
  name: string
  /** Read before it begins. */
  opening: string
  background: string
  music: string
}

export interface Reply {
  /** As it is suggested to the players. */
  text: string
  /** What else means the same, in a player's own words. */
  pattern: RegExp
  /** The scene that follows. */
  nextScene: string
  /** What the players know or have from now on. */
  learn?: string
  /** Only offered to those who know this, or, with "company", to those who aren't alone. */
  requires?: string
}

export interface Scene {
  beats: Beat[]
  /** None ends the story. */
  replies?: Reply[]
  /** What comes of anything else that the players do. The story goes on by itself after the last of them. */
  offTopicTexts?: string[]
}

/** In its texts "{player}" is whoever acted last, and "{players}" are all of them. */
export interface Story {
  cast: Record<string, { name: string; face: string; voice: VoiceName }>
  /** Who of them answers when the players just talk. Without one, the narrator does. */
  chatCharacter?: string
  /** What the talker knows, for those who ask about it. */
  lore?: { pattern: RegExp; says: string }[]
  /** The first one is where the story begins. */
  scenes: Record<string, Scene>
}

/** How a sentence names "Corin, the diver". */
export const shortName = (name: string): string => name.split(',')[0]!

export const meetsCondition = (memory: readonly string[], what = ''): boolean =>
  what === '' || (what.startsWith('!') ? !memory.includes(what.slice(1)) : memory.includes(what))

/** Those that stand open to who knows this much. */
export const availableReplies = ({ replies = [] }: Scene, memory: readonly string[]): Reply[] =>
  replies.filter(({ requires }) => meetsCondition(memory, requires))

/** The reply that a player's own words come to; undefined when they do something else. */
export function matchReply(text: string, replies: readonly Reply[]): Reply | undefined {
  // Of what stands in one clause with a "not", nothing is done.
  const said = splitClauses(text)
    .filter((clause) => !/\b(?:(?:do|wo|would|should|ca)nt|cannot|not|never|ever)\b/.test(clause))
    .join(' ')
  const suggested = replies.find((reply) => said.includes(splitClauses(reply.text).join(' ')))
  if (suggested) return suggested
  const counted = replies.map((reply) => ({ reply, hits: matchWords(said, reply.pattern).size }))
  const most = Math.max(0, ...counted.map(({ hits }) => hits))
  const meant = counted.filter(({ hits }) => hits === most)
  // Words that fit two ways decide nothing.
  return most > 0 && meant.length === 1 ? meant[0]!.reply : undefined
}

/** Whole words, in any of their forms. */
const matchWords = (said: string, words: RegExp) =>
  new Set(said.match(new RegExp(`(?<!\\p{L})(?:${words.source})(?=(?:s|es|d|ed|ing)?(?!\\p{L}))`, 'giu')))

/** In small letters, with nothing but blanks between the words. */
const splitClauses = (text: string): string[] =>
  text
    .toLowerCase()
    .replace(/\s+/g, ' ')
    .split(/[,.;:!?…—]| [-–] /)
    .map((clause) => clause.replace(/[^\p{L}\p{N} ]/gu, '').trim())
    .filter(Boolean)
