import { createElement } from 'react'
import { topOverlay } from '../../core/feedback/topOverlay'

export type CreditsOrigin = 'daily_login' | 'invitation'

let shown = 0

/** The banner that announces credits which the user has just received. There is one at a time: the newest. */
export const OverlayClaimCreditsManager = {
  show(credits: string, origin: CreditsOrigin = 'daily_login'): void {
    const key = ++shown
    const onGone = () => shown === key && topOverlay.set(undefined)
    void import('./TopNotification').then(({ TopNotification }) => {
      if (shown === key) topOverlay.set(createElement(TopNotification, { key, credits, origin, onGone }))
    })
  },
}
