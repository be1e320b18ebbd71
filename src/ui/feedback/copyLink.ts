import { showFailToast, showSuccessToast } from '../../core/feedback/toastUtil'
import { S } from '../../l10n/S'
import { clipboard } from '../../platform/clipboard/clipboard'

/** For another device. The user hears whether it is on the clipboard. */
export async function copyLink(link: string, copied = S.current.copied): Promise<void> {
  if (await clipboard.write(link)) showSuccessToast(copied)
  else showFailToast(S.current.systemBusyPleaseTryAgain)
}
