import { reaction, runInAction } from 'mobx'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'

interface Options<T> {
  /** Takes over what the last run of the app has left; `show` unless given. */
  restore?: (kept: T | undefined) => void
  /** After a change, in milliseconds. */
  saveDelay?: number
}

/** What the phone keeps for every window of the app. Only a window in which it was changed writes it. */
export class CrossTabStorageEntry<T> {
  /** What the windows have in common, as JSON text; empty when that is nothing. */
  private lastSyncedText = ''
  private readonly storage = locator.find(StorageService).storage
  private readonly disposers: (() => void)[]

  /** `own` tells what this window has, `show` takes over what another one has written. */
  constructor(
    private readonly key: string,
    private readonly getValue: () => T | undefined,
    show: (kept: T | undefined) => void,
    { restore = show, saveDelay = 0 }: Options<T> = {},
  ) {
    this.loadStored(restore)
    this.disposers = [
      reaction(
        () => this.serializedValue,
        () => this.save(),
        { delay: saveDelay },
      ),
      appLifecycle.observe((state) => state === 'paused' && this.save()),
      this.storage.onExternalChange((changed) => changed === key && this.loadStored(show)),
    ]
  }

  save(): void {
    const { serializedValue } = this
    if (serializedValue === this.lastSyncedText) return
    this.lastSyncedText = serializedValue
    if (serializedValue) this.storage.set(this.key, serializedValue)
    else this.storage.remove(this.key)
  }

  close(): void {
    this.save()
    for (const end of this.disposers) end()
  }

  private get serializedValue(): string {
    return JSON.stringify(this.getValue()) ?? ''
  }

  private loadStored(show: (kept: T | undefined) => void): void {
    // What was changed here meanwhile is newer, and about to be written.
    if (this.serializedValue !== this.lastSyncedText) return
    // Taking over is no change to be written.
    runInAction(() => {
      try {
        const kept = this.storage.getString(this.key)
        show(kept ? JSON.parse(kept) : undefined)
      } catch {
        console.warn(`"${this.key}" can't be read.`)
      }
      this.lastSyncedText = this.serializedValue
    })
  }
}
