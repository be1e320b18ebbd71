import { currentUserId } from '../../core/currentUserId'

export const UrlParameterUtil = {
  /** Adds the signed-in user's id as `sender` to a link that is shared outside the app. */
  addUserIdParameter: (url: string): string =>
    `${url}${url.includes('?') ? '&' : '?'}sender=${encodeURIComponent(currentUserId())}`,
}
