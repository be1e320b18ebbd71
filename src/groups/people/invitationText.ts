import { currentUserId } from '../../core/currentUserId'
import { Global } from '../../core/environment/Global'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { S } from '../../l10n/S'

/** What somebody reads who isn't here yet. The link leads to a chat with the user; it needs the name for that. */
function invitationText(): string {
  const { username = '' } = locator.find(StorageService).getUserInfoData()
  const query = username && `?${new URLSearchParams({ user_name: username })}`
  const link = `${Global.globalBaseUrl}/userinfo/${encodeURIComponent(currentUserId())}${query}`
  return S.current.heyReceivernameJoinMeOnZorviItsLikeAnyChatButSmarterDontMissOutThisInviteExpiresSoonInviteurl(
    '',
    link,
  )
}

/** Addresses that open the phone's own apps with the invitation, ready to send. */
export const invitationBy = {
  sms: (phone: string) => `sms:${phone.replace(/\s/g, '')}?body=${encodeURIComponent(invitationText())}`,
  email: (address: string) =>
    `mailto:${address.trim()}?subject=${encodeURIComponent('Join me on Zorvi')}&body=${encodeURIComponent(invitationText())}`,
}
