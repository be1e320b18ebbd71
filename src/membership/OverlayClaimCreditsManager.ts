import { createElement } from 'react'
import { topOverlay } from '../core/feedback/topOverlay'

export type CreditsOrigin = 'daily_login' | 'invitation'

let shown = 0

/** The banner that announces credits which the user has just received. There is one at a time: the newest. */
export const OverlayClaimCreditsManager = {
  async show(credits: string, origin: CreditsOrigin = 'daily_login'): Promise<void> {
    const { TopNotification } = await import('./credits/TopNotification')
    const key = ++shown
    const onGone = () => shown === key && topOverlay.set(undefined)
    topOverlay.set(createElement(TopNotification, { key, credits, origin, onGone }))
  },
}
