/*
 * Opens `FanKuiDialog` as a dialog route; callers don't learn when it closes.
 */
import { navigator } from '../../../core/navigator/Navigator'
import { FanKuiDialog } from './FanKuiDialog'

export function openFanKuiDialog(): void {
  void navigator.push({ name: '/FanKuiDialog', kind: 'dialog', render: () => <FanKuiDialog /> })
}
