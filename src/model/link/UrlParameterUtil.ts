import { currentUserId } from '../../core/currentUserId'

export const UrlParameterUtil = {
  /** Says in a link that leaves the app who has shared it. */
  addUserIdParameter: (url: string): string =>
    `${url}${url.includes('?') ? '&' : '?'}sender=${encodeURIComponent(currentUserId())}`,
}
