import { S } from '../../l10n/S'
import { ownProfileLink } from '../../model/link/ownProfileLink'
import { isIOS } from '../../platform/device/isIOS'

function getInvitationText(): string {
  return S.current.heyReceivernameJoinMeOnZorviItsLikeAnyChatButSmarterDontMissOutThisInviteExpiresSoonInviteurl(
    '',
    ownProfileLink(),
  )
}

/** URLs that open the phone's SMS or email app with the invitation filled in. */
export const invitationUrls = {
  /** iOS expects `&` before the text, all others `?`. */
  sms: (phone: string) =>
    `sms:${phone.replace(/\s/g, '')}${isIOS() ? '&' : '?'}body=${encodeURIComponent(getInvitationText())}`,
  email: (address: string) =>
    `mailto:${address.trim()}?subject=${encodeURIComponent('Join me on Zorvi')}&body=${encodeURIComponent(getInvitationText())}`,
}
