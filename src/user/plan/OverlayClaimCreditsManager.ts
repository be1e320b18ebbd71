import { action } from 'mobx'
import { createElement, type ReactNode } from 'react'
import { topOverlay } from '../../core/feedback/topOverlay'

export type CreditsOrigin = 'daily_login' | 'invitation'

let shown = 0
const put = action((banner?: ReactNode) => topOverlay.set(banner))

/** The banner that announces credits which the user has just received. There is one at a time: the newest. */
export const OverlayClaimCreditsManager = {
  show(credits: string, origin: CreditsOrigin = 'daily_login'): void {
    const key = ++shown
    const onGone = () => shown === key && put()
    void import('./TopNotification').then(({ TopNotification }) => {
      if (shown === key) put(createElement(TopNotification, { key, credits, origin, onGone }))
    })
  },
}
