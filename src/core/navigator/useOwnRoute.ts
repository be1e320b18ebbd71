import { createContext, useContext } from 'react'
import type { RouteEntry } from './Navigator'

export const OwnRouteContext = createContext<RouteEntry | undefined>(undefined)

/**
 * The route that a view belongs to, undefined for views that float above all routes. To check if a page is visible,
 * compare this with `navigator.page`, or with `navigator.top` if dialogs and sheets count. Don't compare names, because
 * the stack can contain the same page twice.
 */
export const useOwnRoute = (): RouteEntry | undefined => useContext(OwnRouteContext)
