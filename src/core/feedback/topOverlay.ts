import { observable } from 'mobx'
import type { ReactNode } from 'react'

/** A view that a feature puts over everything, along the top edge. A newer one takes its place at once. */
export const topOverlay = observable.box<ReactNode>(undefined, { deep: false })
