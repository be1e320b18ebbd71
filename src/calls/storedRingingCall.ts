import { type Decoded, number, recordOf, required } from '../core/json/Codec'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { RtcMessageModel } from '../model/call/RtcMessageModel'

const storageKey = 'ringingCall'
const RingingCall = recordOf({ signal: required(RtcMessageModel), until: required(number) })

/** Stores which call is ringing and until when, so that it continues after the phone has killed the app. */
export const storedRingingCall = {
  read: (): Decoded<typeof RingingCall> | undefined =>
    locator.find(StorageService).readRecord(storageKey, RingingCall),

  save(signal: RtcMessageModel, until: number): void {
    locator
      .find(StorageService)
      .storage.set(storageKey, JSON.stringify(RingingCall.write!({ signal, until })))
  },

  clear: (): void => locator.find(StorageService).storage.remove(storageKey),
}
