import { createContext, useContext } from 'react'

export const IsPrerenderingContext = createContext(false)

/** True while a page is prerendered. Such a page may never be opened, so it must not have side effects yet. */
export const useIsPrerendering = (): boolean => useContext(IsPrerenderingContext)
