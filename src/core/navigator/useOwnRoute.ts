import { createContext, useContext } from 'react'
import type { RouteEntry } from './Navigator'

export const OwnRouteContext = createContext<RouteEntry | undefined>(undefined)

/**
 * The route that a view belongs to; undefined for what floats above all routes. Two of one name may lie above each other,
 * so whoever asks whether a page is in sight compares this with `navigator.page`, or with `navigator.top` where dialogs
 * and sheets count, too.
 */
export const useOwnRoute = (): RouteEntry | undefined => useContext(OwnRouteContext)
