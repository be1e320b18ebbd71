/*
 * Turns the platform's connectivity callbacks into events on the shared bus, dropping repeated
 * reports. `isConnected` asks the platform anew instead of using the last report, so it also works
 * before `onInit`.
 */
import { browserConnectivity } from '../platform/connectivity/browserConnectivity'
import type { ConnectionKind, Connectivity } from '../platform/connectivity/Connectivity'
import { eventBus } from './EventBus'
import { isOnline, NetworkStatusEvent } from './events/NetworkStatusEvent'

/** Announces each change of the connection on the event bus. */
export class NetworkStatusManager {
  private lastStatus: string | undefined

  constructor(private readonly connectivity: Connectivity = browserConnectivity) {}

  onInit(): void {
    this.connectivity.watch((kinds) => this.reportChange(kinds))
  }

  get isConnected(): Promise<boolean> {
    return this.connectivity.current().then(isOnline)
  }

  private reportChange(kinds: ConnectionKind[]): void {
    // Arrays are compared by identity, so the joined text is compared instead. The first report
    // always passes, because even an empty list gives "", not undefined.
    const status = kinds.join()
    if (status === this.lastStatus) return
    this.lastStatus = status
    eventBus.fire(new NetworkStatusEvent(kinds))
  }
}
