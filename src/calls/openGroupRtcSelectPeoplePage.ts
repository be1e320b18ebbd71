import { showInfoToast } from '../core/feedback/toastUtil'
import { S } from '../l10n/S'

/** Lets the user pick the members to call. */
export function openGroupRtcSelectPeoplePage(_imGroupId: string, _groupName: string): void {
  showInfoToast(S.current.comingSoon)
}
