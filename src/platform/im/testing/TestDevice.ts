import { IDBFactory, IDBKeyRange } from 'fake-indexeddb'
import { WebSocket as Socket } from 'ws'
import { WebImClient } from '../WebImClient'
import type { TestService } from './TestService'

export interface TestTab {
  client: WebImClient
  isAlive: boolean
  /** Whether the client has reloaded the app. */
  hasReloaded: boolean
  /** Simulates any data from the service. */
  receive(data: object): void
  /** Closes the connection, after which the client reconnects. */
  dropConnection(): void
  /** Holds back data from the service until `resumeReceiving` or a reconnect. The client can still send. */
  pauseReceiving(): void
  resumeReceiving(): void
  /** Stops messages to and from the other tabs, as if the phone had frozen this one. */
  leaveTabChannels(): void
  /** Ends the tab without any cleanup, like a phone does. */
  kill(): void
  goOffline(): void
  goOnline(): void
}

/** A fake browser with several tabs and its own storage. */
export class TestDevice {
  private readonly disk = { indexedDB: new IDBFactory(), IDBKeyRange }
  private readonly channels = new Set<TestChannel>()
  private readonly tabs = new Set<TestTab>()
  private lockHolder: { lose(): void } | undefined
  private readonly lockQueue: (() => void)[] = []

  /** How long the client has to wait for the device name, in ms. */
  deviceNameDelay = 0

  constructor(private readonly service: TestService) {}

  openTab(): TestTab {
    const sockets = new Set<Socket>()
    const channels = new Set<TestChannel>()
    let isOnline = true
    let isPaused = false
    const heldBackMessages: (() => void)[] = []
    const client = new WebImClient(
      {
        openSocket: () => {
          // Like browsers, emit each message in a separate task.
          const options = { allowSynchronousEvents: false }
          const socket = new Socket(`ws://127.0.0.1:${isOnline ? this.service.port : 1}/im`, options)
          sockets.add(socket)
          const emit = socket.emit.bind(socket)
          socket.emit = (event, ...args) => {
            if (!isPaused || event !== 'message') return emit(event, ...args)
            return heldBackMessages.push(() => emit(event, ...args)) > 0
          }
          return socket as unknown as WebSocket
        },
        openChannel: (name) => {
          const channel = new TestChannel(name, this.channels)
          channels.add(channel)
          return channel as unknown as BroadcastChannel
        },
        deviceName: () => this.getDeviceName(),
        locks: { request: this.requestLock } as unknown as LockManager,
        reload: () => {
          tab.hasReloaded = true
        },
      },
      this.disk,
    )
    const tab: TestTab = {
      client,
      isAlive: true,
      hasReloaded: false,
      receive: (data) => {
        for (const socket of sockets) socket.emit('message', Buffer.from(JSON.stringify(data)), false)
      },
      dropConnection: () => {
        isPaused = false
        heldBackMessages.length = 0
        for (const socket of sockets) socket.terminate()
        sockets.clear()
      },
      pauseReceiving: () => {
        isPaused = true
      },
      resumeReceiving: () => {
        isPaused = false
        for (const emitMessage of heldBackMessages.splice(0)) emitMessage()
      },
      leaveTabChannels: () => {
        for (const channel of channels) this.channels.delete(channel)
      },
      kill: () => {
        tab.isAlive = false
        this.tabs.delete(tab)
        tab.leaveTabChannels()
        tab.goOffline()
      },
      goOffline: () => {
        isOnline = false
        tab.dropConnection()
      },
      goOnline: () => {
        isOnline = true
      },
    }
    this.tabs.add(tab)
    return tab
  }

  close(): void {
    for (const tab of this.tabs) tab.kill()
  }

  /** Browsers do this when a tab is killed. */
  releaseLock(): void {
    this.lockHolder = undefined
    this.lockQueue.shift()?.()
  }

  private async getDeviceName(): Promise<string> {
    await new Promise((resolve) => setTimeout(resolve, this.deviceNameDelay))
    return 'Test phone'
  }

  /** Like Web Locks: one holder at a time, and `steal` gets the lock immediately. */
  private readonly requestLock = async (
    _name: string,
    { steal = false }: LockOptions,
    work: () => Promise<void>,
  ): Promise<void> => {
    // Browsers grant locks asynchronously.
    await new Promise((resolve) => setImmediate(resolve))
    if (this.lockHolder && !steal) await new Promise<void>((resolve) => this.lockQueue.push(resolve))
    this.lockHolder?.lose()
    await new Promise<void>((resolve, reject) => {
      const holder = { lose: () => reject(new DOMException('Stolen', 'AbortError')) }
      this.lockHolder = holder
      void work().then(() => {
        if (this.lockHolder === holder) this.lockHolder = undefined
        this.lockQueue.shift()?.()
        resolve()
      })
    })
  }
}

class TestChannel {
  onmessage: ((event: { data: unknown }) => void) | null = null
  private isClosed = false

  constructor(
    private readonly name: string,
    private readonly all: Set<TestChannel>,
  ) {
    all.add(this)
  }

  postMessage(message: unknown): void {
    if (this.isClosed) throw new DOMException('Channel is closed', 'InvalidStateError')
    if (!this.all.has(this)) return
    const data = structuredClone(message)
    for (const other of this.all) {
      if (other !== this && other.name === this.name) setImmediate(() => other.onmessage?.({ data }))
    }
  }

  close(): void {
    this.isClosed = true
    this.all.delete(this)
  }
}
