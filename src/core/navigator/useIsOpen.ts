import { createContext, useContext } from 'react'

export const IsOpenContext = createContext(true)

/** False while a page is prerendered. Such a page may never be opened, so it must not have side effects yet. */
export const useIsOpen = (): boolean => useContext(IsOpenContext)
