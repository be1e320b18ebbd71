import type { ImGroupId } from '../model/group/ids'

/** In this tab alone. */
const key = 'zorvi.openConversation'

/** From the bottom to the top. */
const open: ImGroupId[] = []

/** Which conversation the user is in, for when a reload stops the app, or a phone that needs the memory. */
export const openConversations = {
  /** Returns what to do when it is closed. */
  note(imGroupId: ImGroupId): () => void {
    open.push(imGroupId)
    save()
    return () => {
      open.splice(open.lastIndexOf(imGroupId), 1)
      save()
    }
  },

  /** The one that was open when the app was stopped; nobody is told of it twice. */
  takeInterrupted(): ImGroupId | undefined {
    const imGroupId = sessionStorage.getItem(key) ?? undefined
    save()
    return imGroupId
  },
}

function save(): void {
  const top = open.at(-1)
  if (top) sessionStorage.setItem(key, top)
  else sessionStorage.removeItem(key)
}
