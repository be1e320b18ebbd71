/*
 * Reads the device's position through an injected provider and passes it to the back end. The flow
 * asks for the permission state first, then whether location services are on, then for the
 * position itself, and sends a request only if there is one. Provider failures are logged and
 * turned into false or undefined, so callers see a missing value instead of an exception.
 */
import { ask } from '../../core/api/ask'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { setUserLocation } from '../../model/person/ownEndpoints'
import { browserLocationProvider } from '../../platform/location/browserLocationProvider'
import type { LocationProvider, Position } from '../../platform/location/LocationProvider'

const positionTimeout = 10_000

/** Sends the phone's location to the back end if the user has already granted permission. Never prompts for it. */
class LocationInfo {
  constructor(private readonly location: LocationProvider) {}

  async checkUpdateLocation(): Promise<void> {
    const position = await this.getCurrentPosition()
    // Tests the object, so a latitude or longitude of 0 is still sent. The result of sending is
    // dropped.
    if (position) await this.sendLocationInfo(position.latitude, position.longitude)
  }

  async getCurrentPosition(): Promise<Position | undefined> {
    if (!(await this.requestPermission())) {
      inAppLogUtil.logInfo('No location: permission not granted.')
      return undefined
    }
    if (!(await this.isLocationServiceEnabled())) {
      inAppLogUtil.logInfo('No location: location services are turned off.')
      await this.openLocationSettings()
      return undefined
    }
    try {
      const position = await this.location.position({ timeout: positionTimeout })
      inAppLogUtil.logInfo('Got the location.')
      return position
    } catch (error) {
      // Checked first, so a timeout never leads to the settings.
      if (error instanceof DOMException && error.name === 'TimeoutError') {
        inAppLogUtil.logWarning('Getting the location timed out.')
        return undefined
      }
      inAppLogUtil.logError(`Can't get the location: ${error}`)
      // Services can also go off after the check above, which shows only in the error's text. The
      // match is case-sensitive.
      if (/location service|disabled/.test(String(error))) {
        await this.openLocationSettings()
      }
      return undefined
    }
  }

  /** Returns whether permission has already been granted, without prompting. */
  async requestPermission(): Promise<boolean> {
    try {
      const permission = await this.location.permission()
      inAppLogUtil.logInfo(`Location permission: ${permission}`)
      return permission === 'granted'
    } catch (error) {
      inAppLogUtil.logError(`Can't query the location permission: ${error}`)
      return false
    }
  }

  async isLocationServiceEnabled(): Promise<boolean> {
    try {
      return await this.location.isEnabled()
    } catch (error) {
      inAppLogUtil.logError(`Can't check whether location services are on: ${error}`)
      // A failed check counts as turned off, so getCurrentPosition then opens the settings.
      return false
    }
  }

  async openLocationSettings(): Promise<boolean> {
    try {
      return await this.location.openSettings()
    } catch (error) {
      inAppLogUtil.logError(`Can't open the location settings: ${error}`)
      return false
    }
  }

  /** Returns whether the back end has accepted the location. */
  async sendLocationInfo(latitude: number, longitude: number): Promise<boolean> {
    // No data, or a success other than true, gives false.
    const { data } = await ask(setUserLocation, { latitude, longitude, stealth: false })
    return data?.success === true
  }
}

export const LocationInfoUtil = new LocationInfo(browserLocationProvider)
