import { observable } from 'mobx'
import type { ReactNode } from 'react'

/** A view at the top edge, above everything else. A new one replaces it at once. */
export const topBanner = observable.box<ReactNode>(undefined, { deep: false })
