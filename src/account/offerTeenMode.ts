import { navigator } from '../core/navigator/Navigator'
import { locator } from '../core/ServiceLocator'
import { teenModeDialog } from '../routes/pages'
import { TeenModeLogic } from '../user/TeenModeLogic'

/** Once after a sign-in, unless the user has come by a link or looks at something else already: then at a later start. */
export function offerTeenMode(): void {
  const logic = locator.put(TeenModeLogic, () => new TeenModeLogic())
  if (logic.isShowTeenModeGuide || navigator.stack.length > 1) return
  void teenModeDialog.open({ status: 'enable' })
  logic.isShowTeenModeGuide = true
}
