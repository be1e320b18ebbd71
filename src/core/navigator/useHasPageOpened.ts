import { createContext, useContext } from 'react'

export const HasPageOpenedContext = createContext(true)

/** False while a page is prerendered. Such a page may never be opened, so it must not have side effects yet. */
export const useHasPageOpened = (): boolean => useContext(HasPageOpenedContext)
