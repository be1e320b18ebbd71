import type { KeyValueStore } from '../platform/storage/KeyValueStore'
import { inAppLogUtil } from './inAppLogUtil'
import { type Codec, parseJson } from './json/Codec'
import { LoginModel } from './records/LoginModel'
import { ThirdSDKModel } from './records/ThirdSDKModel'
import { UserInfoModel } from './records/UserInfoModel'

/** How long a 401 may mean that the account has been deleted, in ms. */
const accountDeletionTimeout = 10 * 60_000

/**
 * Session data that is kept between app starts. Reads and writes are synchronous, and corrupt entries count as missing.
 * Features keep their own entries in `storage`.
 */
export class StorageService {
  /** Keys of entries with credentials, which are encrypted on disk. */
  static readonly protectedKeys = [
    'loginData',
    'token',
    'idToken',
    'agoraToken',
    'thirdSDKData',
    'teenModePassword',
  ]

  private static readonly deviceKeys = ['localLanguage', 'debug_environment', 'debug_custom_url']

  /** Registers the push token for the signed-in user. Set at startup. */
  onLoginStored?: () => void

  constructor(readonly storage: KeyValueStore) {}

  // The session and the user

  setLoginData(json: string): void {
    this.storage.set('loginData', json)
    // Delayed, because the registration needs the authorization, which callers set right after this call.
    queueMicrotask(() => this.onLoginStored?.())
  }

  getLoginData(): LoginModel {
    return this.readRecord('loginData', LoginModel) ?? {}
  }

  setUserInfoData(json: string): void {
    this.storage.set('userInfoData', json)
  }

  /** Until the profile has been loaded, contains only the user's id from the login. */
  getUserInfoData(): UserInfoModel {
    const user = this.readRecord('userInfoData', UserInfoModel) ?? {}
    if (user.id) return user
    const login = this.getLoginData()
    return { ...user, id: login.user_id ?? login.id }
  }

  /**
   * Makes sure that the next user sees neither this user's profile, plan and referrals, nor their list of deleted
   * conversations, which would hide chats.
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
   * True for some minutes after an account deletion request that got no response. A 401 in that time means that the
   * account is gone, later it may just be an expired session.
   */
  get isAccountDeletionPending(): boolean {
    const requestedAt = this.storage.get('isDeletionOpen')
    return typeof requestedAt === 'number' && Math.abs(Date.now() - requestedAt) < accountDeletionTimeout
  }

  set isAccountDeletionPending(isPending: boolean) {
    if (isPending) this.storage.set('isDeletionOpen', Date.now())
    else this.storage.remove('isDeletionOpen')
  }

  /** Deletes everything except device settings and other users' entries. */
  clearAccountData(belongsToOtherUser: (key: string) => boolean): void {
    for (const key of this.storage.keys())
      if (!StorageService.deviceKeys.includes(key) && !belongsToOtherUser(key)) this.storage.remove(key)
  }

  getToken(): string | undefined {
    return this.storage.getString('token')
  }

  setIdToken(token: string): void {
    this.storage.set('idToken', token)
  }

  /** True until a user has signed in by email on this phone. */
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

  /** Format: "organization#app" */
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

  /** Parses a record stored as JSON. Undefined if it's missing, "null" or invalid. */
  readRecord<T>(key: string, codec: Codec<T>): T | undefined {
    const text = this.storage.getString(key)
    if (!text || text === 'null') return undefined
    const record = codec.read(parseJson(text))
    if (!record) inAppLogUtil.logError(`The stored "${key}" can't be read and counts as missing.`)
    return record
  }
}
