import { S } from '../../l10n/S'
import { ownContactLink } from '../../model/link/ownContactLink'
import { isIOS } from '../../platform/device/isIOS'

function getInvitationText(): string {
  return S.current.heyReceivernameJoinMeOnZorviItsLikeAnyChatButSmarterDontMissOutThisInviteExpiresSoonInviteurl(
    '',
    ownContactLink(),
  )
}

/** URLs that open the phone's SMS or email app with the invitation filled in. */
export const prefilledInvitationUrls = {
  /** iOS expects `&` before the text, all others `?`. */
  sms: (phone: string) =>
    `sms:${phone.replace(/\s/g, '')}${isIOS() ? '&' : '?'}body=${encodeURIComponent(getInvitationText())}`,
  email: (address: string) =>
    `mailto:${address.trim()}?subject=${encodeURIComponent('Join me on Zorvi')}&body=${encodeURIComponent(getInvitationText())}`,
}
