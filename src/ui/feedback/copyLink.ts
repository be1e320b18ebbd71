import { showFailToast, showSuccessToast } from '../../core/feedback/toastUtil'
import { S } from '../../l10n/S'
import { clipboard } from '../../platform/clipboard/clipboard'

/** Copies a link and shows a toast with the result. */
export async function copyLink(link: string, successText = S.current.copied): Promise<void> {
  if (await clipboard.write(link)) showSuccessToast(successText)
  else showFailToast(S.current.systemBusyPleaseTryAgain)
}
