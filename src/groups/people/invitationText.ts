import { S } from '../../l10n/S'
import { ownCardLink } from '../../model/link/ownCardLink'

/** What somebody reads who isn't here yet. */
function invitationText(): string {
  return S.current.heyReceivernameJoinMeOnZorviItsLikeAnyChatButSmarterDontMissOutThisInviteExpiresSoonInviteurl(
    '',
    ownCardLink(),
  )
}

/** Addresses that open the phone's own apps with the invitation, ready to send. */
export const invitationBy = {
  sms: (phone: string) => `sms:${phone.replace(/\s/g, '')}?body=${encodeURIComponent(invitationText())}`,
  email: (address: string) =>
    `mailto:${address.trim()}?subject=${encodeURIComponent('Join me on Zorvi')}&body=${encodeURIComponent(invitationText())}`,
}
