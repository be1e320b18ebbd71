import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { action, makeObservable, observable, reaction } from 'mobx'
import { eventBus } from '../core/EventBus'
import { TeenModeEvent } from '../core/events/TeenModeEvent'
import { locator } from '../core/ServiceLocator'
import { sessionLifecycle } from '../core/SessionLifecycle'
import { StorageService } from '../core/StorageService'

const passcodePattern = /^[0-9]{4}$/

/** Teen mode restricts this phone until the passcode is entered that was set when it was turned on. */
export class TeenModeLogic {
  /** Teen mode is on. */
  isOpen: boolean

  private readonly storage = locator.find(StorageService).storage
  private disposers: (() => void)[] = []

  constructor() {
    this.isOpen = this.passcodeHash !== ''
    makeObservable(this, { isOpen: observable, setIsOpenTeenMode: action, syncFromStorage: action })
  }

  onInit(): void {
    this.disposers = [
      reaction(
        () => this.isOpen,
        (isOpen) => eventBus.fire(new TeenModeEvent(isOpen)),
      ),
      // Another tab may turn teen mode on or off.
      this.storage.onExternalChange(() => this.syncFromStorage()),
    ]
  }

  /** Runs at sign-out, which also ends teen mode. */
  onClose(): void {
    for (const dispose of this.disposers) dispose()
    this.reset()
  }

  /** Teen mode has already been offered to this user. */
  get isShowTeenModeGuide(): boolean {
    return this.storage.getBoolean('isShowTeenModeGuide') ?? false
  }

  set isShowTeenModeGuide(isShown: boolean) {
    this.storage.set('isShowTeenModeGuide', isShown)
  }

  /**
   * Returns false if a new passcode isn't valid, or if the entered one is wrong. While teen mode is on, refuses new
   * passcodes, because a child could replace the current one.
   */
  setIsOpenTeenMode(open: boolean, code: string): boolean {
    const isAccepted = open ? !this.isOpen && passcodePattern.test(code) : this.matchesPasscode(code)
    if (!isAccepted) return false
    this.storage.set('teenModePassword', open ? hashPasscode(code, crypto.randomUUID()) : '')
    this.isOpen = open
    return true
  }

  reset(): void {
    this.isShowTeenModeGuide = false
    this.storage.set('teenModePassword', '')
  }

  /** @internal */
  syncFromStorage(): void {
    this.isOpen = this.passcodeHash !== ''
  }

  /** Salted hash of the passcode. Empty while teen mode is off. */
  private get passcodeHash(): string {
    return this.storage.getString('teenModePassword') ?? ''
  }

  private matchesPasscode(code: string): boolean {
    const stored = this.passcodeHash
    const [salt = ''] = stored.split(':')
    return stored !== '' && hashPasscode(code, salt) === stored
  }
}

sessionLifecycle.removeOnSignOut(TeenModeLogic)

const hashPasscode = (code: string, salt: string) => `${salt}:${bytesToHex(sha256(utf8ToBytes(salt + code)))}`
