import { action } from 'mobx'
import { createElement, type ReactNode } from 'react'
import { topBanner } from '../../core/feedback/topBanner'

export type CreditsSource = 'daily_login' | 'invitation'

let latestBannerKey = 0
const setBanner = action((banner?: ReactNode) => topBanner.set(banner))

/** The banner for credits that the user has just received. A new banner replaces the previous one. */
export const OverlayClaimCreditsManager = {
  show(credits: string, source: CreditsSource = 'daily_login'): void {
    const key = ++latestBannerKey
    const isLatest = () => latestBannerKey === key
    const onDismissed = () => {
      if (isLatest()) setBanner()
    }
    void import('./TopNotification').then(({ TopNotification }) => {
      if (isLatest()) setBanner(createElement(TopNotification, { key, credits, source, onDismissed }))
    })
  },
}
