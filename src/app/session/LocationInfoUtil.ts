import { ask } from '../../core/api/ask'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { setUserLocation } from '../../model/person/ownCalls'
import { browserLocation } from '../../platform/location/browserLocation'
import type { Location, Position } from '../../platform/location/Location'

const positionTimeout = 10_000

/** Tells the back end where the phone is, if the user has allowed that before: this never asks. */
class LocationInfo {
  constructor(private readonly location: Location) {}

  async checkUpdateLocation(): Promise<void> {
    const position = await this.getCurrentPosition()
    if (position) await this.sendLocationInfo(position.latitude, position.longitude)
  }

  async getCurrentPosition(): Promise<Position | undefined> {
    if (!(await this.requestPermission())) {
      inAppLogUtil.logInfo('The place stays unknown: the user has not allowed it.')
      return undefined
    }
    if (!(await this.isLocationServiceEnabled())) {
      inAppLogUtil.logInfo('The place stays unknown: the phone has it switched off.')
      await this.openLocationSettings()
      return undefined
    }
    try {
      const position = await this.location.position({ timeout: positionTimeout })
      inAppLogUtil.logInfo('The place is known.')
      return position
    } catch (error) {
      if (error instanceof DOMException && error.name === 'TimeoutError') {
        inAppLogUtil.logWarning('The phone takes too long to find its place.')
        return undefined
      }
      inAppLogUtil.logError(`The place can't be found: ${error}`)
      if (/location service|disabled/.test(String(error))) {
        await this.openLocationSettings()
      }
      return undefined
    }
  }

  /** Whether it is granted already. */
  async requestPermission(): Promise<boolean> {
    try {
      const permission = await this.location.permission()
      inAppLogUtil.logInfo(`The permission for the place: ${permission}`)
      return permission === 'granted'
    } catch (error) {
      inAppLogUtil.logError(`The permission for the place can't be asked: ${error}`)
      return false
    }
  }

  async isLocationServiceEnabled(): Promise<boolean> {
    try {
      return await this.location.isEnabled()
    } catch (error) {
      inAppLogUtil.logError(`Whether the phone knows its place can't be asked: ${error}`)
      return false
    }
  }

  async openLocationSettings(): Promise<boolean> {
    try {
      return await this.location.openSettings()
    } catch (error) {
      inAppLogUtil.logError(`The settings for the place can't be opened: ${error}`)
      return false
    }
  }

  /** True when the back end has taken it. */
  async sendLocationInfo(latitude: number, longitude: number): Promise<boolean> {
    const { data } = await ask(setUserLocation, { latitude, longitude, stealth: false })
    return data?.success === true
  }
}

export const LocationInfoUtil = new LocationInfo(browserLocation)
