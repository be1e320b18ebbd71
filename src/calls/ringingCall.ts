/*
 * Saves the signal of a ringing call and its end under a single storage key, as JSON that goes
 * through a codec.
 */
import { type Decoded, real, recordOf, required } from '../core/json/Codec'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { RtcMessageModel } from '../model/call/RtcMessageModel'

const key = 'ringingCall'
const RingingCall = recordOf({ signal: required(RtcMessageModel), until: required(real) })

/** Which call rings, and until when, for an app that is stopped meanwhile. */
export const ringingCall = {
  read: (): Decoded<typeof RingingCall> | undefined => locator.find(StorageService).record(key, RingingCall),

  // Replaces an earlier note, since there is one key. `read` hands out `until` without comparing
  // it to the clock.
  note(signal: RtcMessageModel, until: number): void {
    locator.find(StorageService).storage.set(key, JSON.stringify(RingingCall.write!({ signal, until })))
  },

  forget: (): void => locator.find(StorageService).storage.remove(key),
}
