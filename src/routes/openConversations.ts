import type { ImGroupId } from '../model/group/ids'
import { getWebStorage } from '../platform/storage/getWebStorage'

interface OpenConversationEntry {
  imGroupId: ImGroupId
  isGame: boolean
}

/** Stored per tab. */
const key = 'zorvi.openConversation'
const gamePrefix = 'game:'

/** Bottom to top. */
const openStack: OpenConversationEntry[] = []

/**
 * Remembers which conversation is open, to restore it after a reload or when the phone killed the app to free memory.
 */
export const openConversations = {
  /** Returns a function to call when the conversation is closed. */
  add(conversation: OpenConversationEntry): () => void {
    openStack.push(conversation)
    saveTopmost()
    return () => {
      openStack.splice(openStack.lastIndexOf(conversation), 1)
      saveTopmost()
    }
  },

  /** Ignores pages above it that aren't conversations. */
  isTopmost: (imGroupId: ImGroupId): boolean => openStack.at(-1)?.imGroupId === imGroupId,

  /** The conversation that was open when the app was stopped. Returned only once. */
  consumeInterrupted(): OpenConversationEntry | undefined {
    const saved = getWebStorage('sessionStorage')?.getItem(key)
    saveTopmost()
    return saved
      ? { imGroupId: saved.replace(gamePrefix, ''), isGame: saved.startsWith(gamePrefix) }
      : undefined
  },
}

function saveTopmost(): void {
  const top = openStack.at(-1)
  if (top) getWebStorage('sessionStorage')?.setItem(key, (top.isGame ? gamePrefix : '') + top.imGroupId)
  else getWebStorage('sessionStorage')?.removeItem(key)
}
