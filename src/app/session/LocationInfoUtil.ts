import { ask } from '../../core/api/ask'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { setUserLocation } from '../../model/person/ownCalls'
import { browserLocation } from '../../platform/location/browserLocation'
import type { Location, Position } from '../../platform/location/Location'

const timeout = 10_000

/** Tells the back end where the phone is, if the user has allowed that before: this never asks. */
class LocationInfo {
  constructor(private readonly location: Location) {}

  async checkUpdateLocation(): Promise<void> {
    const position = await this.getCurrentPosition()
    if (position) await this.sendLocationInfo(position.latitude, position.longitude)
  }

  async getCurrentPosition(): Promise<Position | undefined> {
    if (!(await this.requestPermission())) {
      inAppLogUtil.logError('位置权限未授予，无法获取位置')
      return undefined
    }
    if (!(await this.isLocationServiceEnabled())) {
      inAppLogUtil.logError('位置服务未启用')
      inAppLogUtil.logInfo('尝试打开位置设置页面')
      await this.openLocationSettings()
      return undefined
    }
    inAppLogUtil.logInfo('开始获取位置信息')
    try {
      const position = await this.location.position({ timeout })
      inAppLogUtil.logInfo(`获取位置成功: 纬度=${position.latitude}, 经度=${position.longitude}`)
      return position
    } catch (error) {
      if (error instanceof DOMException && error.name === 'TimeoutError') {
        inAppLogUtil.logError('获取位置超时')
        return undefined
      }
      inAppLogUtil.logError(`获取位置失败: ${error}`)
      if (/location service|disabled/.test(String(error))) {
        inAppLogUtil.logError('检测到位置服务未启用，尝试打开设置')
        await this.openLocationSettings()
      }
      return undefined
    }
  }

  /** Whether it is granted already. */
  async requestPermission(): Promise<boolean> {
    try {
      const permission = await this.location.permission()
      inAppLogUtil.logInfo(`当前权限状态: ${permission}`)
      if (permission === 'granted') inAppLogUtil.logInfo('位置权限已授予')
      if (permission === 'deniedForever') inAppLogUtil.logError('位置权限被永久拒绝')
      return permission === 'granted'
    } catch (error) {
      inAppLogUtil.logError(`请求位置权限时出错: ${error}`)
      return false
    }
  }

  async isLocationServiceEnabled(): Promise<boolean> {
    try {
      const isEnabled = await this.location.isEnabled()
      inAppLogUtil.logInfo(`位置服务状态: ${isEnabled}`)
      return isEnabled
    } catch (error) {
      inAppLogUtil.logError(`检查位置服务状态失败: ${error}`)
      return false
    }
  }

  async openLocationSettings(): Promise<boolean> {
    try {
      return await this.location.openSettings()
    } catch (error) {
      inAppLogUtil.logError(`打开位置设置失败: ${error}`)
      return false
    }
  }

  /** True when the back end has taken it. */
  async sendLocationInfo(latitude: number, longitude: number): Promise<boolean> {
    const { answer } = await ask(setUserLocation, { latitude, longitude, stealth: false })
    return answer?.success === true
  }
}

export const LocationInfoUtil = new LocationInfo(browserLocation)
