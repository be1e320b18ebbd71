import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'

/** Kind of work that the user can continue on a desktop computer. */
export type MessageToPcEnum = 'slide' | 'design' | 'subscribe' | 'work'

/** URL parameter that tells the desktop website which kind of work to continue. */
export const messageType = (kind: MessageToPcEnum): string => `messageType=${kind}`

export const copyLinkEvent: Record<MessageToPcEnum, AnalyticEvent> = {
  slide: AnalyticEvent.pptCopylink,
  design: AnalyticEvent.designEditCopylink,
  subscribe: AnalyticEvent.subscribePlayCopylink,
  work: AnalyticEvent.workCopylink,
}

export const shareEvent: Record<MessageToPcEnum, AnalyticEvent> = {
  slide: AnalyticEvent.pptShare,
  design: AnalyticEvent.designEditShare,
  subscribe: AnalyticEvent.subscribePlayShare,
  work: AnalyticEvent.workShare,
}
