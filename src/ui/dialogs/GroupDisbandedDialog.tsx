/*
 * Shows a notice with a single button by pushing a dialog route whose `render` creates `Notice`;
 * the button pops that route again.
 */
import { observer } from 'mobx-react-lite'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { CommonSingleConfirmDialog } from './CommonSingleConfirmDialog'

/** The group behind a code or a link is gone. */
export const GroupDisbandedDialog = {
  show(): void {
    void navigator.push({ name: '/GroupDisbandedDialog', kind: 'dialog', render: () => <Notice /> })
  },
}

/**
 * Reads its texts while rendering, not when `show` is called, so another render picks up what
 * `S.current` holds by then.
 */
const Notice = observer(function Notice() {
  return (
    <CommonSingleConfirmDialog
      title={S.current.thisGroupChatHasBeenDisbanded}
      content={S.current.thisGroupChatIsNoLongerAvailableAndCantBeJoined}
      buttonText={S.current.ok}
      onConfirm={() => navigator.pop()}
    />
  )
})
