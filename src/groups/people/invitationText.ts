import { S } from '../../l10n/S'
import { ownCardLink } from '../../model/link/ownCardLink'
import { isOnIPhone } from '../../platform/device/isOnIPhone'

/** What somebody reads who isn't here yet. */
function invitationText(): string {
  return S.current.heyReceivernameJoinMeOnZorviItsLikeAnyChatButSmarterDontMissOutThisInviteExpiresSoonInviteurl(
    '',
    ownCardLink(),
  )
}

/** Addresses that open the phone's own apps with the invitation, ready to send. */
export const invitationBy = {
  /** iOS expects `&` before the text, and all others `?`. */
  sms: (phone: string) =>
    `sms:${phone.replace(/\s/g, '')}${isOnIPhone() ? '&' : '?'}body=${encodeURIComponent(invitationText())}`,
  email: (address: string) =>
    `mailto:${address.trim()}?subject=${encodeURIComponent('Join me on Zorvi')}&body=${encodeURIComponent(invitationText())}`,
}
