import { reaction, runInAction } from 'mobx'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'

interface Options<T> {
  /** Takes over what the last run of the app has left; `show` unless given. */
  restore?: (kept: T | undefined) => void
  /** After a change, in milliseconds. */
  saveAfter?: number
}

/** What the phone keeps for every window of the app. Only a window in which it was changed writes it. */
export class SharedEntry<T> {
  /** What the windows have in common, as JSON text; empty when that is nothing. */
  private shared = ''
  private readonly storage = locator.find(StorageService).storage
  private readonly endings: (() => void)[]

  /** `own` tells what this window has, `show` takes over what another one has written. */
  constructor(
    private readonly key: string,
    private readonly own: () => T | undefined,
    show: (kept: T | undefined) => void,
    { restore = show, saveAfter = 0 }: Options<T> = {},
  ) {
    this.take(restore)
    this.endings = [
      reaction(
        () => this.text,
        () => this.save(),
        { delay: saveAfter },
      ),
      appLifecycle.observe((state) => state === 'paused' && this.save()),
      this.storage.onChangeElsewhere((changed) => changed === key && this.take(show)),
    ]
  }

  save(): void {
    const { text } = this
    if (text === this.shared) return
    this.shared = text
    if (text) this.storage.set(this.key, text)
    else this.storage.remove(this.key)
  }

  close(): void {
    this.save()
    for (const end of this.endings) end()
  }

  private get text(): string {
    return JSON.stringify(this.own()) ?? ''
  }

  private take(show: (kept: T | undefined) => void): void {
    // What was changed here meanwhile is newer, and about to be written.
    if (this.text !== this.shared) return
    // Taking over is no change to be written.
    runInAction(() => {
      try {
        const kept = this.storage.text(this.key)
        show(kept ? JSON.parse(kept) : undefined)
      } catch {
        console.warn(`"${this.key}" can't be read.`)
      }
      this.shared = this.text
    })
  }
}
