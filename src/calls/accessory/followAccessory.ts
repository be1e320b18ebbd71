/*
 * Keeps an accessory connected in an endless loop and reports its double clicks. An error while
 * connecting ends the loop and is logged, so the promise resolves instead of rejecting.
 */
import { inAppLogUtil } from '../../core/inAppLogUtil'
import type { Accessory } from '../../platform/bluetooth/allowedAccessories'
import { connectAccessory } from '../../platform/bluetooth/connectAccessory'
import { acknowledgement, isDoubleClick } from './frames'

const endpoints = { service: 0xff01, written: 0xff16, notified: 0xff18 }

/** Connects whenever the accessory is near. Settled when it can't be talked to. */
export async function followAccessory(accessory: Accessory, onDoubleClick: () => void): Promise<void> {
  const name = accessory.name ?? ''
  try {
    for (;;) {
      const { lost } = await connectAccessory(accessory, endpoints, (frame, answer) => {
        if (!isDoubleClick(frame)) return
        // Not awaited: the double click counts even if writing the acknowledgement fails.
        answer(acknowledgement).catch((error) => inAppLogUtil.logInfo(`响应写入失败: ${error}`))
        onDoubleClick()
      })
      inAppLogUtil.logInfo(`链接成功： ${name}`)
      // Holds the loop until the connection is lost; then it connects anew.
      await lost
      inAppLogUtil.logInfo('设备已断开连接')
    }
  } catch (error) {
    inAppLogUtil.logError(`链接失败： ${name} ${error}`)
  }
}
