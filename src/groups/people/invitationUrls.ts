import { S } from '../../l10n/S'
import { ownProfileLink } from '../../model/link/ownProfileLink'
import { isIOS } from '../../platform/device/isIOS'

/** What somebody reads who isn't here yet. */
function getInvitationText(): string {
  return S.current.heyReceivernameJoinMeOnZorviItsLikeAnyChatButSmarterDontMissOutThisInviteExpiresSoonInviteurl(
    '',
    ownProfileLink(),
  )
}

/** Addresses that open the phone's own apps with the invitation, ready to send. */
export const invitationUrls = {
  /** iOS expects `&` before the text, and all others `?`. */
  sms: (phone: string) =>
    `sms:${phone.replace(/\s/g, '')}${isIOS() ? '&' : '?'}body=${encodeURIComponent(getInvitationText())}`,
  email: (address: string) =>
    `mailto:${address.trim()}?subject=${encodeURIComponent('Join me on Zorvi')}&body=${encodeURIComponent(getInvitationText())}`,
}
