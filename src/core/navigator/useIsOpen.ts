import { createContext, useContext } from 'react'

export const IsOpenContext = createContext(true)

/** False while a page is drawn before it is opened, which may never happen: nothing may come of it yet. */
export const useIsOpen = (): boolean => useContext(IsOpenContext)
