import type { ImGroupId } from '../model/group/ids'
import { siteStorage } from '../platform/storage/siteStorage'

interface OpenConversation {
  imGroupId: ImGroupId
  /** It is the room of a game. */
  isGame: boolean
}

/** In this tab alone. */
const key = 'zorvi.openConversation'
const ofGame = 'game:'

/** From the bottom to the top. */
const open: OpenConversation[] = []

/** Which conversation the user is in, for when a reload stops the app, or a phone that needs the memory. */
export const openConversations = {
  /** Returns what to do when it is closed. */
  note(conversation: OpenConversation): () => void {
    open.push(conversation)
    save()
    return () => {
      open.splice(open.lastIndexOf(conversation), 1)
      save()
    }
  },

  /** No other was opened later; pages that are none may lie above it. */
  isLast: (imGroupId: ImGroupId): boolean => open.at(-1)?.imGroupId === imGroupId,

  /** The one that was open when the app was stopped; nobody is told of it twice. */
  takeInterrupted(): OpenConversation | undefined {
    const noted = siteStorage('sessionStorage')?.getItem(key)
    save()
    return noted ? { imGroupId: noted.replace(ofGame, ''), isGame: noted.startsWith(ofGame) } : undefined
  },
}

function save(): void {
  const top = open.at(-1)
  if (top) siteStorage('sessionStorage')?.setItem(key, (top.isGame ? ofGame : '') + top.imGroupId)
  else siteStorage('sessionStorage')?.removeItem(key)
}
