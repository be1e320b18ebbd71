import { action, makeObservable, observable, observableRef, runInAction } from 'mobx'
import { AnalyticsManager } from '../core/AnalyticsManager'
import { ApiProvider, type ApiResponse } from '../core/ApiProvider'
import { ask } from '../core/api/ask'
import { isRetryable } from '../core/api/isRetryable'
import { isSuccessful } from '../core/api/isSuccessful'
import { eventBus } from '../core/EventBus'
import { AgoraAvatarEvent } from '../core/events/AgoraAvatarEvent'
import { BuySuccessEvent } from '../core/events/BuySuccessEvent'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { showFailToast } from '../core/feedback/toastUtil'
import { UserInfoModel } from '../core/records/UserInfoModel'
import { locator } from '../core/ServiceLocator'
import { sessionLifecycle } from '../core/SessionLifecycle'
import { StorageService } from '../core/StorageService'
import { signOut } from '../core/signOut'
import { errorMessageFor, findFirstText } from '../l10n/errorMessageFor'
import { S } from '../l10n/S'
import { deleteOwnAccount, getOwnProfile, updateUserInfo, updateUserName } from '../model/person/ownEndpoints'
import type { PlanInfoModel } from '../model/plan/PlanInfoModel'
import { AnalyticEvent } from '../platform/analytics/AnalyticEvent'
import { preloadImageWithTimeout } from '../platform/files/preloadImageWithTimeout'
import { packageInfo } from '../platform/package/packageInfo'
import { GlobalNetUtils } from './plan/GlobalNetUtils'
import { storedPlanAndCredits } from './plan/storedPlanAndCredits'
import { uploadAvatar } from './uploadAvatar'

const initialRetryDelay = 2_000
const maxRetryDelay = 60_000

/** The signed-in user's profile and plan. */
export class MineInfoLogic {
  userInfoModel: UserInfoModel = {}
  /** Undefined while it's unknown. */
  planInfo: PlanInfoModel | undefined
  hasPlanLoadFailed = false
  readonly version = packageInfo.version

  /** Number of changes to the profile on this phone. */
  private changeCount = 0
  private stopListening = () => {}
  private retryTimer: ReturnType<typeof setTimeout> | undefined
  private readonly storage = locator.find(StorageService)

  constructor() {
    this.planInfo = storedPlanAndCredits.getIfKnown()
    makeObservable<this, 'showUserInfo'>(this, {
      userInfoModel: observableRef,
      planInfo: observableRef,
      hasPlanLoadFailed: observable,
      showUserInfo: action,
    })
  }

  onInit(): void {
    void this.getUserInfo()
    const unsubscribers = [
      eventBus.on(AgoraAvatarEvent, () => this.syncAvatarFromStorage()),
      eventBus.on(BuySuccessEvent, () => void this.getUserSubscribeInfo()),
    ]
    this.stopListening = () => {
      for (const unsubscribe of unsubscribers) unsubscribe()
    }
  }

  onClose(): void {
    clearTimeout(this.retryTimer)
    this.stopListening()
  }

  get avatarUrl(): string {
    return this.userInfoModel.avatarUrl ?? ''
  }

  /** Shows an avatar that another part of the app has changed. */
  syncAvatarFromStorage(): void {
    const { avatarUrl } = this.storage.getUserInfoData()
    if (avatarUrl !== undefined) this.patchUserInfo({ avatarUrl })
  }

  /** Shows the stored plan until the back end responds, because other parts of the app may have updated it. */
  async getUserSubscribeInfo(): Promise<void> {
    runInAction(() => {
      this.planInfo = storedPlanAndCredits.getIfKnown() ?? this.planInfo
      this.hasPlanLoadFailed = false
    })
    const plan = await GlobalNetUtils.onRequestUserRemaining()
    runInAction(() => {
      this.planInfo = plan ?? this.planInfo
      this.hasPlanLoadFailed = !plan
    })
  }

  /** @param path local file id of the photo */
  setUserAvatar(path: string): Promise<void> {
    return LoadingUtil.showWhile(this.uploadNewAvatar(path))
  }

  /** Returns false, after an error message, if the update fails. */
  changeUsername(username: string): Promise<boolean> {
    return this.applyServerUpdate(
      ask(updateUserName, { new_name: username }),
      { username },
      S.current.networkConnectionLost,
    )
  }

  /** Returns false, after an error message, if the update fails. */
  async updateUserSexAndBirthday(values: { birthday?: string; gender?: string }): Promise<boolean> {
    const { birthday, gender } = values
    if (!birthday && !gender) return true
    const { id } = this.storage.getUserInfoData()
    if (!id) return false
    const request = { user_id: id, birth_date: birthday ?? null, gender: gender ?? null }
    const changes = { ...(birthday && { birthDate: birthday }), ...(gender && { gender }) }
    return this.applyServerUpdate(
      ask(updateUserInfo, request),
      changes,
      S.current.updateFailedPleaseTryAgainLater,
    )
  }

  /** Deletes the account and everything that this phone has stored for it. Nothing changes if the back end refuses. */
  async getUserDelete(): Promise<void> {
    const response = await LoadingUtil.showWhile(this.deleteAccount())
    if (!response.isGone) showFailToast(errorMessageFor(response))
  }

  /** Shows the stored profile until the back end responds. Retries with exponential backoff. */
  async getUserInfo(retryDelay = initialRetryDelay): Promise<void> {
    const stored = this.storage.getUserInfoData()
    if (stored.username !== undefined) this.showUserInfo(stored)

    const { changeCount } = this
    const { data: user, text, status } = await ask(getOwnProfile, {})
    if (this.isDisposed) return
    if (isRetryable({ status })) {
      clearTimeout(this.retryTimer)
      this.retryTimer = setTimeout(
        () => void this.getUserInfo(Math.min(retryDelay * 2, maxRetryDelay)),
        retryDelay,
      )
      return
    }
    if (!user) return
    // The response may lack a change that the user has made in the meantime.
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
    // Keeps the loading indicator until the new avatar can be shown.
    await preloadImageWithTimeout(url)
  }

  private async deleteAccount(): ReturnType<MineInfoLogic['requestDeletion']> {
    const api = locator.find(ApiProvider)
    // Other requests get a 401 once the account is deleted. That doesn't mean that the session has expired.
    api.setIsLoggingOut()
    let response = await this.requestDeletion()
    if (response.status === undefined) {
      await new Promise((resolve) => setTimeout(resolve, initialRetryDelay))
      response = await this.requestDeletion()
    }
    if (response.isGone) await signOut({ deleteAccount: true })
    else api.isLoggingOut = false
    return response
  }

  /**
   * Asks the back end to delete the account. If the response got lost and the next request gets a 401, the account is
   * already deleted.
   */
  private async requestDeletion(): Promise<ApiResponse & { isGone: boolean }> {
    const wasRequested = this.storage.isAccountDeletionPending
    this.storage.isAccountDeletionPending = true
    const response = await ask(deleteOwnAccount, {})
    this.storage.isAccountDeletionPending = response.status === undefined
    const wasAlreadyDeleted = wasRequested && response.status === 401
    return { ...response, isGone: isSuccessful(response) || wasAlreadyDeleted }
  }

  /** True after a sign-out, which can happen during a request. */
  private get isDisposed(): boolean {
    return locator.maybeFind(MineInfoLogic) !== this
  }

  /** Shows and stores the new values once the back end has accepted them, or else an error message. */
  private async applyServerUpdate(
    pendingResponse: Promise<ApiResponse>,
    values: Partial<UserInfoModel>,
    defaultError: string,
  ): Promise<boolean> {
    const response = await pendingResponse
    if (isSuccessful(response)) {
      this.patchUserInfo(values)
      return true
    }
    // The update may have worked even without a response.
    if (isRetryable(response)) void this.getUserInfo()
    showFailToast(findFirstText(response.body, 'detail', 'message') ?? defaultError)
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

sessionLifecycle.removeOnSignOut(MineInfoLogic)
