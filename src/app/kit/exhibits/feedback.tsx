/*
 * Offers buttons, in two groups, that trigger toasts and loading displays with fixed texts. Each
 * entry of the nested table calls one feedback function, and render turns the outer keys into
 * headings and the inner keys into button labels. No real work runs behind the loading displays;
 * timers stand for it.
 */
import { LoadingUtil, LoadStayType } from '../../../core/feedback/LoadingUtil'
import { lomuFloatToast } from '../../../core/feedback/lomuFloatToast'
import { progressPopup } from '../../../core/feedback/progressPopup'
import {
  showCopiedSuccessToast,
  showFailToast,
  showInfoToast,
  showSuccessToast,
} from '../../../core/feedback/toastUtil'
import { ContainerBox } from '../../../ui/widgets/boxes/ContainerBox'
import { CustomButton } from '../../../ui/widgets/CustomButton'
import { Example } from '../Exhibit'

/**
 * The promise resolves after 2000 ms and never rejects, so showWhile only meets the successful
 * case. The type picks which loading display is used.
 */
const showLoading = (type: number) =>
  void LoadingUtil.showWhile(new Promise((resolve) => setTimeout(resolve, 2000)), type)
/**
 * The popup is switched to its success state after 1500 ms. Nothing cancels the timer, so it also
 * fires if the exhibit has been left.
 */
const showIndicator = () => {
  progressPopup.show('Saving…')
  setTimeout(() => progressPopup.showSuccess('Saved'), 1500)
}
/**
 * The wording names the duration, so keep it in step with the 4000 ms below.
 */
const showFloatingToast = () =>
  lomuFloatToast.showToast(
    <ContainerBox padding={16} radius={16} boxColor="#253250">
      A view of its own, for four seconds
    </ContainerBox>,
    'TOP',
    4000,
  )
const longText =
  'Your number is already verified by another account. Sign in with it, or use another number to go on.'

const demosByGroup: Record<string, Record<string, () => void>> = {
  Toasts: {
    Fail: () => showFailToast('Network connection failed. Please try again.'),
    'Fail at the top': () => showFailToast(longText, { snackPosition: 'top' }),
    Info: () => showInfoToast('You are already in this group'),
    Success: () => showSuccessToast('Done'),
    Copied: () => showCopiedSuccessToast('Copied'),
    Float: showFloatingToast,
  },
  LoadingUtil: {
    'Page (1)': () => showLoading(LoadStayType.page),
    'Ring (2)': () => showLoading(LoadStayType.ring),
    'Spinner (3)': () => showLoading(LoadStayType.spinner),
    'Game (4)': () => showLoading(LoadStayType.createGame),
    Indicator: showIndicator,
  },
}

export const exhibit = {
  title: 'Toasts and loading',
  render: () =>
    Object.entries(demosByGroup).map(([name, buttons]) => (
      <Example key={name} name={name}>
        {Object.entries(buttons).map(([label, show]) => (
          <CustomButton key={label} type="outlined" borderWidth={1} padding={[8, 16]} onPressed={show}>
            {label}
          </CustomButton>
        ))}
      </Example>
    )),
}
