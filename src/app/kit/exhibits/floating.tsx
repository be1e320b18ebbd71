import { showInfoToast } from '../../../core/feedback/toastUtil'
import { GlobalFloatingWrapper } from '../../../ui/widgets/floating/GlobalFloatingWrapper'
import { Piece } from '../Exhibit'

export const exhibit = {
  title: 'Floating button',
  render: () => (
    <GlobalFloatingWrapper openDebugPage={() => showInfoToast('Opens the developer page')}>
      <Piece name="GlobalFloatingWrapper">Drag the button, let it go, tap it</Piece>
    </GlobalFloatingWrapper>
  ),
}
