import type { KeyValueStore, StoredValue } from '../platform/storage/KeyValueStore'
import { inAppLogUtil } from './inAppLogUtil'
import {
  type Codec,
  type Decoded,
  integer,
  listOf,
  mapOf,
  recordOf,
  required,
  strictly,
  valueIn,
} from './json/Codec'
import { LoginModel } from './records/LoginModel'
import { PlanInfoModel } from './records/PlanInfoModel'
import { RoleInfoBean, usualRoles } from './records/RoleInfoBean'
import { ThirdSDKModel } from './records/ThirdSDKModel'
import { UserGameCharacterModel } from './records/UserGameCharacterModel'
import { UserInfoModel } from './records/UserInfoModel'

const ForwardGroup = recordOf({
  count: required(integer),
  /** Milliseconds since the epoch. */
  time: required(integer),
})
export type ForwardGroup = Decoded<typeof ForwardGroup>

const mostForwardGroups = 10

/**
 * What the app remembers between two runs, by name. Everything is read and written at once; a damaged entry reads
 * like a missing one. Features with keys of their own use `storage`.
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
    return this.record('loginData', LoginModel) ?? {}
  }

  setUserInfoData(json: string): void {
    this.storage.set('userInfoData', json)
  }

  /** Until the back end has told more, the sign-in says whose it is. */
  getUserInfoData(): UserInfoModel {
    const user = this.record('userInfoData', UserInfoModel) ?? {}
    return user.id ? user : { ...user, id: this.getLoginData().user_id }
  }

  /** The next one to sign in must find neither the user nor their plan and referrals. */
  forgetUser(): void {
    this.setLoginData('')
    this.setUserInfoData('')
    for (const key of ['UserRemaining', 'kInvitationStatRes', 'kInvitationCodeRes', 'kInvitationConfig']) {
      this.storage.remove(key)
    }
  }

  getToken(): string | undefined {
    return this.text('token')
  }

  setIdToken(token: string): void {
    this.storage.set('idToken', token)
  }

  /** True until somebody has signed in by e-mail on this phone. */
  get isFirstLogin(): boolean {
    return this.flag('isFirstLogin') ?? true
  }

  set isFirstLogin(_: false) {
    this.storage.set('isFirstLogin', false)
  }

  setDefaultUi(page: string): void {
    this.storage.set('defaultPage', page)
  }

  getDefaultUi(): string | undefined {
    return this.text('defaultPage')
  }

  setLanguage(code: string): void {
    this.storage.set('localLanguage', code)
  }

  getLanguage(): string | undefined {
    return this.text('localLanguage')
  }

  getUserCountryCode(): string | undefined {
    return this.text('userCountryCode')
  }

  // Plan

  saveUserRemaining(json: string): void {
    this.storage.set('UserRemaining', json)
  }

  getUserRemaining(): PlanInfoModel {
    return this.record('UserRemaining', PlanInfoModel) ?? new PlanInfoModel()
  }

  // Teen mode

  setTeenModePassword(password: string): void {
    this.storage.set('teenModePassword', password)
  }

  getTeenModePassword(): string {
    return this.text('teenModePassword') ?? ''
  }

  setIsShowTeenModeGuide(isShown: boolean): void {
    this.storage.set('isShowTeenModeGuide', isShown)
  }

  getIsShowTeenModeGuide(): boolean {
    return this.flag('isShowTeenModeGuide') ?? false
  }

  // Roles

  setRolesNewUi(isNew: boolean): void {
    this.storage.set('rolesNewUi', isNew)
  }

  getRolesNewUi(): boolean | undefined {
    return this.flag('rolesNewUi')
  }

  setRoleData(json: string): void {
    this.storage.set('roleData', json)
  }

  getRoleInfoData(): RoleInfoBean[] {
    return this.record('roleData', strictly(listOf(RoleInfoBean))) ?? [...usualRoles]
  }

  // The messaging service and the other outside services

  /** Organisation name, "#", application name. */
  setAgoraAppKey(key: string): void {
    this.storage.set('agoraInitAppKey', key)
  }

  getAgoraInitAppKey(): string {
    return this.text('agoraInitAppKey') ?? ''
  }

  removeAppKey(): void {
    this.storage.remove('agoraInitAppKey')
  }

  setAgoraInfo(imUserId: string, imToken: string): void {
    this.storage.set('agoraUserId', imUserId)
    this.storage.set('agoraToken', imToken)
  }

  getAgoraUserId(): string {
    return this.text('agoraUserId') ?? ''
  }

  getAgoraToken(): string {
    return this.text('agoraToken') ?? ''
  }

  removeAgoraInfo(): void {
    this.storage.remove('agoraUserId')
    this.storage.remove('agoraToken')
  }

  setThirdSDKData(json: string): void {
    this.storage.set('thirdSDKData', json)
  }

  getThirdSDKData(): ThirdSDKModel {
    return this.record('thirdSDKData', ThirdSDKModel) ?? {}
  }

  removeThirdSDKData(): void {
    this.storage.remove('thirdSDKData')
  }

  // Conversations and groups

  /** Adds the conversation to those that the user has deleted. */
  setDeleteConversation(id: string): void {
    const ids = this.getDeleteConversation()
    const longer = ids === '' ? id : `${ids},${id}`
    inAppLogUtil.logError(`agora: cache-delete: ${longer}`)
    this.storage.set('deleteConversation', longer)
  }

  /** Ids joined by commas; readers ask whether it contains theirs. */
  getDeleteConversation(): string {
    return this.text('deleteConversation') ?? ''
  }

  removeDeleteConversationId(id: string): void {
    const ids = this.getDeleteConversation()
    if (!ids.includes(id)) return
    inAppLogUtil.logError(`旧的id${ids}`)
    const shorter = ids.replaceAll(id, '')
    this.storage.set('deleteConversation', shorter)
    inAppLogUtil.logError(`新的id${shorter}`)
  }

  removeDeleteConversation(): void {
    this.storage.remove('deleteConversation')
  }

  /** The groups of this messaging user have been loaded once. */
  setHasSync(imUserId: string): void {
    this.storage.set(imUserId, true)
  }

  getHasSync(imUserId: string): boolean {
    return this.flag(imUserId) ?? false
  }

  /**
   * The groups at the top of the list, which the next start shows before all others. Kept here, and not only in the
   * database with the last time's list: they are wanted before that is open, and also when it can't be opened.
   */
  setFirstGroups(imUserId: string, ids: readonly string[]): void {
    this.storage.set(`first-groups-${imUserId}`, ids.join(','))
  }

  getFirstGroups(imUserId: string): string[] {
    return (this.text(`first-groups-${imUserId}`) ?? '').split(',').filter(Boolean)
  }

  removeHasSync(imUserId: string): void {
    this.storage.remove(imUserId)
    this.storage.remove(`first-groups-${imUserId}`)
  }

  /** The signed-in user's own group with the assistant. */
  setUserZorviGroupId(imGroupId: string): void {
    this.storage.set(`default-zorvi-${this.userId}`, imGroupId)
  }

  getUserZorviGroupId(): string {
    const imGroupId = this.text(`default-zorvi-${this.userId}`) ?? ''
    inAppLogUtil.logError(`获取缓存的agoraZorviId${imGroupId}`)
    return imGroupId
  }

  setUserZorviSystemGroupId(imGroupId: string, groupId: string): void {
    this.storage.set(`default-zorvi-system-${imGroupId}`, groupId)
  }

  /** What the assistant is called and looks like in this group. */
  setZorviInfo(groupId: string, nickname: string, avatarUrl: string): void {
    this.storage.set(`zorvi-info-nick-${groupId}`, nickname)
    this.storage.set(`zorvi-info-avatar-${groupId}`, avatarUrl)
  }

  getZorviNick(groupId: string): string {
    return this.text(`zorvi-info-nick-${groupId}`) ?? 'Zorvi'
  }

  getZorviAvatar(groupId: string): string {
    return this.text(`zorvi-info-avatar-${groupId}`) ?? ''
  }

  // Games

  getFirstInnerAiCharacters(): boolean {
    return this.flag(`first-inner-ai-characters-${this.userId}`) ?? true
  }

  setInitializedUserGameImage(): void {
    this.storage.set(`initialized_user_game_image_${this.userId}`, true)
  }

  getInitializedUserGameImage(): boolean {
    return this.flag(`initialized_user_game_image_${this.userId}`) ?? false
  }

  setGameIsMuted(isMuted: boolean): void {
    this.storage.set('isGameIsMuted', isMuted)
  }

  getGameIsMuted(): boolean {
    return this.flag('isGameIsMuted') ?? false
  }

  setGameBgMusicMuted(isMuted: boolean): void {
    this.storage.set('isGameBgMusicMuted', isMuted)
  }

  getGameBgMusicMuted(): boolean {
    return this.flag('isGameBgMusicMuted') ?? false
  }

  setUserGameCharacter(character: UserGameCharacterModel): void {
    this.storage.set('userGameCharacter', JSON.stringify(character))
  }

  getUserGameCharacter(): UserGameCharacterModel | undefined {
    return this.record('userGameCharacter', UserGameCharacterModel)
  }

  // Contacts and forwarding

  /** 1 accepted, or allowed already; 2 declined. */
  setContactDialogShown(answer: number): void {
    this.storage.set('showContactListAlert', answer)
  }

  /** 0 while the explanation of the access to contacts was never answered. */
  getContactDialogShown(): number {
    const answer = this.storage.get('showContactListAlert')
    return typeof answer === 'number' ? answer : 0
  }

  /** Counts one more message forwarded to this group; the least used group makes room. */
  addForwardGroup(groupId: string, imUserId: string): void {
    const groups = this.loadForwardGroup(imUserId) ?? {}
    groups[groupId] = { count: (groups[groupId]?.count ?? 0) + 1, time: Date.now() }
    let kept = Object.entries(groups)
    if (kept.length > mostForwardGroups) kept = kept.sort(leastUsedFirst).slice(1)
    const text = JSON.stringify(Object.fromEntries(kept))
    inAppLogUtil.logError(`转发群组${text}`)
    this.storage.set(this.forwardKey(imUserId), text)
  }

  /** The groups that the user forwards to, most used first. */
  forwardList(imUserId: string): [groupId: string, use: ForwardGroup][] {
    return Object.entries(this.loadForwardGroup(imUserId) ?? {}).sort((a, b) => leastUsedFirst(b, a))
  }

  loadForwardGroup(imUserId: string): Record<string, ForwardGroup> | undefined {
    return this.record(this.forwardKey(imUserId), strictly(mapOf(ForwardGroup)))
  }

  forwardKey(imUserId: string): string {
    return `forward-group-frequency-lru-${imUserId}`
  }

  private get userId(): string {
    return this.getUserInfoData().id ?? ''
  }

  private text(key: string): string | undefined {
    return this.only('string', key)
  }

  private flag(key: string): boolean | undefined {
    return this.only('boolean', key)
  }

  private only<T extends StoredValue>(type: 'string' | 'boolean', key: string): T | undefined {
    const value = this.storage.get(key)
    return typeof value === type ? (value as T) : undefined
  }

  /** The record stored as JSON text; undefined when there is none, or "null", or none that can be read. */
  private record<T>(key: string, codec: Codec<T>): T | undefined {
    const text = this.text(key)
    if (!text || text === 'null') return undefined
    const record = codec.read(valueIn(text))
    if (!record) inAppLogUtil.logError(`The stored "${key}" can't be read and counts as missing.`)
    return record
  }
}

function leastUsedFirst([, a]: [string, ForwardGroup], [, b]: [string, ForwardGroup]): number {
  return a.count - b.count || a.time - b.time
}
