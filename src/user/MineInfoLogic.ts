import { action, makeObservable, observable, observableRef, runInAction } from 'mobx'
import { AnalyticsManager } from '../core/AnalyticsManager'
import { ApiProvider, type ApiResponse } from '../core/ApiProvider'
import { ask } from '../core/api/ask'
import { isFinalResponse } from '../core/api/isFinalResponse'
import { isSuccessful } from '../core/api/isSuccessful'
import { eventBus } from '../core/EventBus'
import { AgoraAvatarEvent } from '../core/events/AgoraAvatarEvent'
import { BuySuccessEvent } from '../core/events/BuySuccessEvent'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { showFailToast } from '../core/feedback/toastUtil'
import { UserInfoModel } from '../core/records/UserInfoModel'
import { locator } from '../core/ServiceLocator'
import { session } from '../core/Session'
import { StorageService } from '../core/StorageService'
import { signOut } from '../core/signOut'
import { errorMessageFor, firstTextField } from '../l10n/errorMessageFor'
import { S } from '../l10n/S'
import { deleteMe, getMe, updateUserInfo, updateUserName } from '../model/person/ownCalls'
import type { PlanInfoModel } from '../model/plan/PlanInfoModel'
import { AnalyticEvent } from '../platform/analytics/AnalyticEvent'
import { preloadWithTimeout } from '../platform/files/preloadWithTimeout'
import { packageInfo } from '../platform/package/packageInfo'
import { GlobalNetUtils } from './plan/GlobalNetUtils'
import { storedPlan } from './plan/storedPlan'
import { uploadAvatar } from './uploadAvatar'

const initialRetryDelay = 2_000
const maxRetryDelay = 60_000

/** The signed-in user's own record, as far as this phone knows it. */
export class MineInfoLogic {
  userInfoModel: UserInfoModel = {}
  /** Undefined while it isn't known. */
  planInfo: PlanInfoModel | undefined
  /** The back end could not say. */
  hasPlanLoadFailed = false
  readonly version = packageInfo.version

  /** How often something of the record was changed on this phone. */
  private changeCount = 0
  private stopListening = () => {}
  private retryTimer: ReturnType<typeof setTimeout> | undefined
  private readonly storage = locator.find(StorageService)

  constructor() {
    this.planInfo = storedPlan.getIfKnown()
    makeObservable<this, 'showUserInfo'>(this, {
      userInfoModel: observableRef,
      planInfo: observableRef,
      hasPlanLoadFailed: observable,
      showUserInfo: action,
    })
  }

  onInit(): void {
    void this.getUserInfo()
    const stops = [
      eventBus.on(AgoraAvatarEvent, () => this.syncAvatarFromStorage()),
      eventBus.on(BuySuccessEvent, () => void this.getUserSubscribeInfo()),
    ]
    this.stopListening = () => {
      for (const stop of stops) stop()
    }
  }

  onClose(): void {
    clearTimeout(this.retryTimer)
    this.stopListening()
  }

  get avatarUrl(): string {
    return this.userInfoModel.avatarUrl ?? ''
  }

  /** Another part of the app may have changed the picture. */
  syncAvatarFromStorage(): void {
    const { avatarUrl } = this.storage.getUserInfoData()
    if (avatarUrl !== undefined) this.patchUserInfo({ avatarUrl })
  }

  /** What others have asked for since shows at once. */
  async getUserSubscribeInfo(): Promise<void> {
    runInAction(() => {
      this.planInfo = storedPlan.getIfKnown() ?? this.planInfo
      this.hasPlanLoadFailed = false
    })
    const plan = await GlobalNetUtils.onRequestUserRemaining()
    runInAction(() => {
      this.planInfo = plan ?? this.planInfo
      this.hasPlanLoadFailed = !plan
    })
  }

  /** Gives the user this photo, a local path, as their picture. */
  setUserAvatar(path: string): Promise<void> {
    return LoadingUtil.showWhile(this.uploadNewAvatar(path))
  }

  /** False when the back end refuses; the user has been told why then. */
  changeUsername(username: string): Promise<boolean> {
    return this.applyServerUpdate(
      ask(updateUserName, { new_name: username }),
      { username },
      S.current.networkConnectionLost,
    )
  }

  /** The same for what else others may know. */
  async updateUserSexAndBirthday(values: { birthday?: string; gender?: string }): Promise<boolean> {
    const { birthday, gender } = values
    if (!birthday && !gender) return true
    const { id } = this.storage.getUserInfoData()
    if (!id) return false
    const question = { user_id: id, birth_date: birthday ?? null, gender: gender ?? null }
    const changes = { ...(birthday && { birthDate: birthday }), ...(gender && { gender }) }
    return this.applyServerUpdate(
      ask(updateUserInfo, question),
      changes,
      S.current.updateFailedPleaseTryAgainLater,
    )
  }

  /** The phone forgets the account once it is gone: when it can't go, everything runs on. */
  async getUserDelete(): Promise<void> {
    const reply = await LoadingUtil.showWhile(this.deleteAccount())
    if (!reply.isGone) showFailToast(errorMessageFor(reply))
  }

  /** What is stored shows until the back end has answered, which is asked until it does. */
  async getUserInfo(pause = initialRetryDelay): Promise<void> {
    const stored = this.storage.getUserInfoData()
    if (stored.username !== undefined) this.showUserInfo(stored)

    const { changeCount } = this
    const { data: user, text, status } = await ask(getMe, {})
    if (this.isDisposed) return
    if (!isFinalResponse({ status })) {
      clearTimeout(this.retryTimer)
      this.retryTimer = setTimeout(() => void this.getUserInfo(Math.min(pause * 2, maxRetryDelay)), pause)
      return
    }
    if (!user) return
    // What has been changed meanwhile may be missing there.
    if (changeCount !== this.changeCount) return this.getUserInfo()
    this.showUserInfo(user)
    this.storage.setUserInfoData(text)
    this.storage.isAccountDeletionPending = false
    const analytics = locator.find(AnalyticsManager)
    if (user.id) analytics.setUserId(user.id)
    analytics.event(AnalyticEvent.uploadUserId)
  }

  signOut(): Promise<void> {
    return LoadingUtil.showWhile(signOut())
  }

  private async uploadNewAvatar(path: string): Promise<void> {
    const url = await uploadAvatar(path)
    if (!url) return showFailToast(S.current.imageUploadFailedItWillWorkNextTime)
    this.patchUserInfo({ avatarUrl: url })
    eventBus.fire(new AgoraAvatarEvent())
    await preloadWithTimeout(url)
  }

  private async deleteAccount(): ReturnType<MineInfoLogic['requestDeletion']> {
    const api = locator.find(ApiProvider)
    // Whatever else is asked meanwhile gets a 401, which is no session that has expired.
    api.setIsLoggingOut()
    let reply = await this.requestDeletion()
    if (reply.status === undefined) {
      await new Promise((resolve) => setTimeout(resolve, initialRetryDelay))
      reply = await this.requestDeletion()
    }
    if (reply.isGone) await signOut({ deleteAccount: true })
    else api.isLoggingOut = false
    return reply
  }

  /** An answer may get lost. Whoever the back end doesn't know any more after that is gone. */
  private async requestDeletion(): Promise<ApiResponse & { isGone: boolean }> {
    const wasAsked = this.storage.isAccountDeletionPending
    this.storage.isAccountDeletionPending = true
    const reply = await ask(deleteMe, {})
    this.storage.isAccountDeletionPending = reply.status === undefined
    return { ...reply, isGone: isSuccessful(reply) || (wasAsked && reply.status === 401) }
  }

  /** Somebody else may have signed in while something was under way. */
  private get isDisposed(): boolean {
    return locator.maybeFind(MineInfoLogic) !== this
  }

  private async applyServerUpdate(
    asking: Promise<ApiResponse>,
    values: Partial<UserInfoModel>,
    failure: string,
  ): Promise<boolean> {
    const reply = await asking
    if (isSuccessful(reply)) {
      this.patchUserInfo(values)
      return true
    }
    // It may have been done all the same.
    if (!isFinalResponse(reply)) void this.getUserInfo()
    showFailToast(firstTextField(reply.body, 'detail', 'message') ?? failure)
    return false
  }

  private showUserInfo(user: UserInfoModel): void {
    this.userInfoModel = user
  }

  private patchUserInfo(values: Partial<UserInfoModel>): void {
    if (this.isDisposed) return
    this.changeCount++
    this.showUserInfo({ ...this.userInfoModel, ...values })
    const user = { ...this.storage.getUserInfoData(), ...values }
    this.storage.setUserInfoData(JSON.stringify(UserInfoModel.write!(user)))
  }
}

session.removeOnSignOut(MineInfoLogic)
