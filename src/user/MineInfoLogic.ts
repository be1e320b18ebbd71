import { action, makeObservable, observable, observableRef, runInAction } from 'mobx'
import { AnalyticsManager } from '../core/AnalyticsManager'
import { ApiProvider, type ApiReply } from '../core/ApiProvider'
import { ask } from '../core/api/ask'
import { isAnswered } from '../core/api/isAnswered'
import { isDone } from '../core/api/isDone'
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
import { failureText, wordsIn } from '../l10n/failureText'
import { S } from '../l10n/S'
import { deleteMe, getMe, updateUserInfo, updateUserName } from '../model/person/ownCalls'
import type { PlanInfoModel } from '../model/plan/PlanInfoModel'
import { AnalyticEvent } from '../platform/analytics/AnalyticEvent'
import { preloadBriefly } from '../platform/files/preloadBriefly'
import { packageInfo } from '../platform/package/packageInfo'
import { GlobalNetUtils } from './plan/GlobalNetUtils'
import { storedPlan } from './plan/storedPlan'
import { uploadAvatar } from './uploadAvatar'

const shortestPause = 2_000
const longestPause = 60_000

/** The signed-in user's own record, as far as this phone knows it. */
export class MineInfoLogic {
  userInfoModel: UserInfoModel = {}
  /** Undefined while it isn't known. */
  planInfo: PlanInfoModel | undefined
  /** The back end could not say. */
  hasPlanFailed = false
  readonly version = packageInfo.version

  /** How often something of the record was changed on this phone. */
  private changes = 0
  private stopListening = () => {}
  private nextTry: ReturnType<typeof setTimeout> | undefined
  private readonly storage = locator.find(StorageService)

  constructor() {
    this.planInfo = storedPlan.known()
    makeObservable<this, 'show'>(this, {
      userInfoModel: observableRef,
      planInfo: observableRef,
      hasPlanFailed: observable,
      show: action,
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
    clearTimeout(this.nextTry)
    this.stopListening()
  }

  get avatarUrl(): string {
    return this.userInfoModel.avatarUrl ?? ''
  }

  /** Another part of the app may have changed the picture. */
  syncAvatarFromStorage(): void {
    const { avatarUrl } = this.storage.getUserInfoData()
    if (avatarUrl !== undefined) this.change({ avatarUrl })
  }

  /** What others have asked for since shows at once. */
  async getUserSubscribeInfo(): Promise<void> {
    runInAction(() => {
      this.planInfo = storedPlan.known() ?? this.planInfo
      this.hasPlanFailed = false
    })
    const plan = await GlobalNetUtils.onRequestUserRemaining()
    runInAction(() => {
      this.planInfo = plan ?? this.planInfo
      this.hasPlanFailed = !plan
    })
  }

  /** Gives the user this photo, a local path, as their picture. */
  setUserAvatar(path: string): Promise<void> {
    return LoadingUtil.during(this.replaceAvatar(path))
  }

  /** False when the back end refuses; the user has been told why then. */
  rename(username: string): Promise<boolean> {
    return this.update(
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
    return this.update(ask(updateUserInfo, question), changes, S.current.updateFailedPleaseTryAgainLater)
  }

  /** The phone forgets the account once it is gone: when it can't go, everything runs on. */
  async getUserDelete(): Promise<void> {
    const reply = await LoadingUtil.during(this.deleteAccount())
    if (!reply.isGone) showFailToast(failureText(reply))
  }

  /** What is stored shows until the back end has answered, which is asked until it does. */
  async getUserInfo(pause = shortestPause): Promise<void> {
    const stored = this.storage.getUserInfoData()
    if (stored.username !== undefined) this.show(stored)

    const { changes } = this
    const { answer: user, text, status } = await ask(getMe, {})
    if (this.isOver) return
    if (!isAnswered({ status })) {
      clearTimeout(this.nextTry)
      this.nextTry = setTimeout(() => void this.getUserInfo(Math.min(pause * 2, longestPause)), pause)
      return
    }
    if (!user) return
    // What has been changed meanwhile may be missing there.
    if (changes !== this.changes) return this.getUserInfo()
    this.show(user)
    this.storage.setUserInfoData(text)
    this.storage.isDeletionOpen = false
    const analytics = locator.find(AnalyticsManager)
    if (user.id) analytics.setUserId(user.id)
    analytics.event(AnalyticEvent.uploadUserId)
  }

  signOut(): Promise<void> {
    return LoadingUtil.during(signOut())
  }

  private async replaceAvatar(path: string): Promise<void> {
    const url = await uploadAvatar(path)
    if (!url) return showFailToast(S.current.imageUploadFailedItWillWorkNextTime)
    this.change({ avatarUrl: url })
    eventBus.fire(new AgoraAvatarEvent())
    await preloadBriefly(url)
  }

  private async deleteAccount(): ReturnType<MineInfoLogic['askToDelete']> {
    const api = locator.find(ApiProvider)
    // Whatever else is asked meanwhile gets a 401, which is no session that has expired.
    api.setIsLoggingOut()
    let reply = await this.askToDelete()
    if (reply.status === undefined) {
      await new Promise((resolve) => setTimeout(resolve, shortestPause))
      reply = await this.askToDelete()
    }
    if (reply.isGone) await signOut({ deleteAccount: true })
    else api.isLoggingOut = false
    return reply
  }

  /** An answer may get lost. Whoever the back end doesn't know any more after that is gone. */
  private async askToDelete(): Promise<ApiReply & { isGone: boolean }> {
    const wasAsked = this.storage.isDeletionOpen
    this.storage.isDeletionOpen = true
    const reply = await ask(deleteMe, {})
    this.storage.isDeletionOpen = reply.status === undefined
    return { ...reply, isGone: isDone(reply) || (wasAsked && reply.status === 401) }
  }

  /** Somebody else may have signed in while something was under way. */
  private get isOver(): boolean {
    return locator.maybeFind(MineInfoLogic) !== this
  }

  private async update(
    asking: Promise<ApiReply>,
    values: Partial<UserInfoModel>,
    failure: string,
  ): Promise<boolean> {
    const reply = await asking
    if (isDone(reply)) {
      this.change(values)
      return true
    }
    // It may have been done all the same.
    if (!isAnswered(reply)) void this.getUserInfo()
    showFailToast(wordsIn(reply.body, 'detail', 'message') ?? failure)
    return false
  }

  private show(user: UserInfoModel): void {
    this.userInfoModel = user
  }

  private change(values: Partial<UserInfoModel>): void {
    if (this.isOver) return
    this.changes++
    this.show({ ...this.userInfoModel, ...values })
    const user = { ...this.storage.getUserInfoData(), ...values }
    this.storage.setUserInfoData(JSON.stringify(UserInfoModel.write!(user)))
  }
}

session.owns(MineInfoLogic)
