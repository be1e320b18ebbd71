import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { action, makeObservable, observable, reaction } from 'mobx'
import { eventBus } from '../core/EventBus'
import { TeenModeEvent } from '../core/events/TeenModeEvent'
import { locator } from '../core/ServiceLocator'
import { session } from '../core/Session'
import { StorageService } from '../core/StorageService'

const passcode = /^[0-9]{4}$/

/** A restriction of this phone: who has set its passcode is the one who can end it. */
export class TeenModeLogic {
  isOpen: boolean

  private readonly storage = locator.find(StorageService).storage
  private endings: (() => void)[] = []

  constructor() {
    this.isOpen = this.password !== ''
    makeObservable(this, { isOpen: observable, setIsOpenTeenMode: action, follow: action })
  }

  onInit(): void {
    this.endings = [
      reaction(
        () => this.isOpen,
        (isOpen) => eventBus.fire(new TeenModeEvent(isOpen)),
      ),
      // Another tab is the same phone.
      this.storage.onChangeElsewhere(() => this.follow()),
    ]
  }

  /** It is removed at the sign-out, and teen mode ends with it. */
  onClose(): void {
    for (const end of this.endings) end()
    this.reset()
  }

  get isShowTeenModeGuide(): boolean {
    return this.storage.flag('isShowTeenModeGuide') ?? false
  }

  set isShowTeenModeGuide(isShown: boolean) {
    this.storage.set('isShowTeenModeGuide', isShown)
  }

  /** False when the code is none, or not the one that was set. */
  setIsOpenTeenMode(open: boolean, code: string): boolean {
    if (open ? !passcode.test(code) : !this.isPasscode(code)) return false
    this.storage.set('teenModePassword', open ? digest(code, crypto.randomUUID()) : '')
    this.isOpen = open
    return true
  }

  reset(): void {
    this.isShowTeenModeGuide = false
    this.storage.set('teenModePassword', '')
  }

  /** @internal */
  follow(): void {
    this.isOpen = this.password !== ''
  }

  /** A digest of the passcode; empty while teen mode is off. */
  private get password(): string {
    return this.storage.text('teenModePassword') ?? ''
  }

  private isPasscode(code: string): boolean {
    const stored = this.password
    return stored !== '' && digest(code, stored.split(':')[0]!) === stored
  }
}

session.owns(TeenModeLogic)

const digest = (code: string, salt: string) => `${salt}:${bytesToHex(sha256(utf8ToBytes(salt + code)))}`
