/*
 * Wraps a short instruction in the floating button's wrapper; the callback for the developer page
 * shows a toast instead of opening one.
 */
import { showInfoToast } from '../../../core/feedback/toastUtil'
import { GlobalFloatingWrapper } from '../../../ui/widgets/floating/GlobalFloatingWrapper'
import { Example } from '../Exhibit'

export const exhibit = {
  title: 'Floating button',
  render: () => (
    <GlobalFloatingWrapper openDebugPage={() => showInfoToast('Opens the developer page')}>
      <Example name="GlobalFloatingWrapper">Drag the button, let it go, tap it</Example>
    </GlobalFloatingWrapper>
  ),
}
