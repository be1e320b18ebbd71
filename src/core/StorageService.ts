import type { KeyValueStore } from '../platform/storage/KeyValueStore'
import { inAppLogUtil } from './inAppLogUtil'
import { type Codec, parseJson } from './json/Codec'
import { LoginModel } from './records/LoginModel'
import { ThirdSDKModel } from './records/ThirdSDKModel'
import { UserInfoModel } from './records/UserInfoModel'

/** In milliseconds. */
const accountDeletionTimeout = 10 * 60_000

/**
 * What the app remembers of the session from one run to the next, by name. Everything is read and written at once; a
 * damaged entry reads like a missing one. Features keep entries of their own in `storage`, beside what needs them.
 */
export class StorageService {
  /** Hold credentials: encrypted on the disk. */
  static readonly protectedKeys = [
    'loginData',
    'token',
    'idToken',
    'agoraToken',
    'thirdSDKData',
    'teenModePassword',
  ]

  private static readonly deviceKeys = ['localLanguage', 'debug_environment', 'debug_custom_url']

  /** The push token is registered again for whoever has signed in. */
  onLoginStored?: () => void

  constructor(readonly storage: KeyValueStore) {}

  // The session and the user

  setLoginData(json: string): void {
    this.storage.set('loginData', json)
    // Whoever signs in gets their authorization in the same step; the registration needs it.
    queueMicrotask(() => this.onLoginStored?.())
  }

  getLoginData(): LoginModel {
    return this.readRecord('loginData', LoginModel) ?? {}
  }

  setUserInfoData(json: string): void {
    this.storage.set('userInfoData', json)
  }

  /** Until the back end has told more, the sign-in says whose it is. */
  getUserInfoData(): UserInfoModel {
    const user = this.readRecord('userInfoData', UserInfoModel) ?? {}
    if (user.id) return user
    const { id, user_id = id } = this.getLoginData()
    return { ...user, id: user_id }
  }

  /**
   * The next one to sign in must find neither the user nor their plan and referrals, and all chats that the service has:
   * it has forgotten those that were deleted.
   */
  clearUserData(): void {
    this.setLoginData('')
    this.setUserInfoData('')
    for (const key of [
      'UserRemaining',
      'kInvitationStatRes',
      'kInvitationCodeRes',
      'kInvitationConfig',
      'isDeletionOpen',
      'deleteConversation',
    ]) {
      this.storage.remove(key)
    }
  }

  /**
   * The back end was asked to delete the account some minutes ago, and its answer never came: whoever then gets a 401
   * is deleted. Later it may as well mean a session that has ended.
   */
  get isAccountDeletionPending(): boolean {
    const asked = this.storage.get('isDeletionOpen')
    return typeof asked === 'number' && Math.abs(Date.now() - asked) < accountDeletionTimeout
  }

  set isAccountDeletionPending(isOpen: boolean) {
    if (isOpen) this.storage.set('isDeletionOpen', Date.now())
    else this.storage.remove('isDeletionOpen')
  }

  /** For an account that is deleted: only what is the phone's own stays, and what others have here. */
  clearAccountData(isOthers: (key: string) => boolean): void {
    for (const key of this.storage.keys())
      if (!StorageService.deviceKeys.includes(key) && !isOthers(key)) this.storage.remove(key)
  }

  getToken(): string | undefined {
    return this.storage.getString('token')
  }

  setIdToken(token: string): void {
    this.storage.set('idToken', token)
  }

  /** True until somebody has signed in by e-mail on this phone. */
  get isFirstLogin(): boolean {
    return this.storage.getBoolean('isFirstLogin') ?? true
  }

  set isFirstLogin(_: false) {
    this.storage.set('isFirstLogin', false)
  }

  setDefaultUi(page: string): void {
    this.storage.set('defaultPage', page)
  }

  getDefaultUi(): string | undefined {
    return this.storage.getString('defaultPage')
  }

  setLanguage(code: string): void {
    this.storage.set('localLanguage', code)
  }

  getLanguage(): string | undefined {
    return this.storage.getString('localLanguage')
  }

  getUserCountryCode(): string | undefined {
    return this.storage.getString('userCountryCode')
  }

  // The messaging service and the other outside services

  /** Organisation name, "#", application name. */
  setAgoraAppKey(key: string): void {
    this.storage.set('agoraInitAppKey', key)
  }

  getAgoraInitAppKey(): string {
    return this.storage.getString('agoraInitAppKey') ?? ''
  }

  removeAppKey(): void {
    this.storage.remove('agoraInitAppKey')
  }

  setAgoraInfo(imUserId: string, imToken: string): void {
    this.storage.set('agoraUserId', imUserId)
    this.storage.set('agoraToken', imToken)
  }

  getAgoraUserId(): string {
    return this.storage.getString('agoraUserId') ?? ''
  }

  getAgoraToken(): string {
    return this.storage.getString('agoraToken') ?? ''
  }

  removeAgoraInfo(): void {
    this.storage.remove('agoraUserId')
    this.storage.remove('agoraToken')
  }

  setThirdSDKData(json: string): void {
    this.storage.set('thirdSDKData', json)
  }

  getThirdSDKData(): ThirdSDKModel {
    return this.readRecord('thirdSDKData', ThirdSDKModel) ?? {}
  }

  removeThirdSDKData(): void {
    this.storage.remove('thirdSDKData')
  }

  /** The record stored as JSON text; undefined when there is none, or "null", or none that can be read. */
  readRecord<T>(key: string, codec: Codec<T>): T | undefined {
    const text = this.storage.getString(key)
    if (!text || text === 'null') return undefined
    const record = codec.read(parseJson(text))
    if (!record) inAppLogUtil.logError(`The stored "${key}" can't be read and counts as missing.`)
    return record
  }
}
