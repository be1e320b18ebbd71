import type { ImGroupId } from '../model/group/ids'
import { getWebStorage } from '../platform/storage/getWebStorage'

interface OpenConversationEntry {
  imGroupId: ImGroupId
  /** It is the room of a game. */
  isGame: boolean
}

/** In this tab alone. */
const key = 'zorvi.openConversation'
const gamePrefix = 'game:'

/** From the bottom to the top. */
const openStack: OpenConversationEntry[] = []

/** Which conversation the user is in, for when a reload stops the app, or a phone that needs the memory. */
export const openConversations = {
  /** Returns what to do when it is closed. */
  add(conversation: OpenConversationEntry): () => void {
    openStack.push(conversation)
    saveTopmost()
    return () => {
      openStack.splice(openStack.lastIndexOf(conversation), 1)
      saveTopmost()
    }
  },

  /** No other was opened later; pages that are none may lie above it. */
  isTopmost: (imGroupId: ImGroupId): boolean => openStack.at(-1)?.imGroupId === imGroupId,

  /** The one that was open when the app was stopped; nobody is told of it twice. */
  consumeInterrupted(): OpenConversationEntry | undefined {
    const noted = getWebStorage('sessionStorage')?.getItem(key)
    saveTopmost()
    return noted
      ? { imGroupId: noted.replace(gamePrefix, ''), isGame: noted.startsWith(gamePrefix) }
      : undefined
  },
}

function saveTopmost(): void {
  const top = openStack.at(-1)
  if (top) getWebStorage('sessionStorage')?.setItem(key, (top.isGame ? gamePrefix : '') + top.imGroupId)
  else getWebStorage('sessionStorage')?.removeItem(key)
}
