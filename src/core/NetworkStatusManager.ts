import { browserConnectivity } from '../platform/connectivity/browserConnectivity'
import type { ConnectionKind, Connectivity } from '../platform/connectivity/Connectivity'
import { eventBus } from './EventBus'
import { isOnline, NetworkStatusEvent } from './events/NetworkStatusEvent'

/** Announces each change of the connection on the event bus. */
export class NetworkStatusManager {
  private last: string | undefined

  constructor(private readonly connectivity: Connectivity = browserConnectivity) {}

  onInit(): void {
    this.connectivity.watch((kinds) => this.report(kinds))
  }

  get isConnected(): Promise<boolean> {
    return this.connectivity.current().then(isOnline)
  }

  private report(kinds: ConnectionKind[]): void {
    const status = kinds.join()
    if (status === this.last) return
    this.last = status
    eventBus.fire(new NetworkStatusEvent(kinds))
  }
}
