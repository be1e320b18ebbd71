import { reaction, runInAction } from 'mobx'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'

interface Options<T> {
  /** Applies the value that an earlier session has left. Defaults to `applyValue`. */
  restore?: (stored: T | undefined) => void
  /** Time between a change and saving it, in ms. */
  saveDelay?: number
}

/** A stored value that all tabs of the app share. Only a tab in which it was changed writes it. */
export class CrossTabStorageEntry<T> {
  /** The value that was last read or written, as JSON. Empty if there is none. */
  private lastSyncedText = ''
  private readonly storage = locator.find(StorageService).storage
  private readonly disposers: (() => void)[]

  /** `getValue` returns this tab's value, and `applyValue` applies one that another tab has written. */
  constructor(
    private readonly key: string,
    private readonly getValue: () => T | undefined,
    applyValue: (stored: T | undefined) => void,
    { restore = applyValue, saveDelay = 0 }: Options<T> = {},
  ) {
    this.loadStored(restore)
    this.disposers = [
      reaction(
        () => this.serializedValue,
        () => this.save(),
        { delay: saveDelay },
      ),
      appLifecycle.observe((state) => state === 'paused' && this.save()),
      this.storage.onExternalChange((changed) => changed === key && this.loadStored(applyValue)),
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
    for (const dispose of this.disposers) dispose()
  }

  private get serializedValue(): string {
    return JSON.stringify(this.getValue()) ?? ''
  }

  private loadStored(applyValue: (stored: T | undefined) => void): void {
    // A local change that is about to be saved is newer.
    if (this.serializedValue !== this.lastSyncedText) return
    // In one action, so that the reaction doesn't save the value again.
    runInAction(() => {
      try {
        const stored = this.storage.getString(this.key)
        applyValue(stored ? JSON.parse(stored) : undefined)
      } catch {
        console.warn(`Failed to read "${this.key}".`)
      }
      this.lastSyncedText = this.serializedValue
    })
  }
}
