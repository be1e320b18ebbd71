import { action, makeObservable, observableRef } from 'mobx'
import { AnalyticsManager } from '../core/AnalyticsManager'
import { ask } from '../core/api/ask'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import type { UserInfoModel } from '../core/records/UserInfoModel'
import { locator } from '../core/ServiceLocator'
import { session } from '../core/Session'
import { StorageService } from '../core/StorageService'
import { signOut } from '../core/signOut'
import { getMe } from '../model/person/ownCalls'
import { AnalyticEvent } from '../platform/analytics/AnalyticEvent'

const shortestPause = 2_000
const longestPause = 60_000

/** The signed-in user's own record, as far as this phone knows it. */
export class MineInfoLogic {
  userInfoModel: UserInfoModel = {}

  private nextTry: ReturnType<typeof setTimeout> | undefined
  private readonly storage = locator.find(StorageService)

  constructor() {
    makeObservable<this, 'show'>(this, { userInfoModel: observableRef, show: action })
  }

  onInit(): void {
    void this.getUserInfo()
  }

  onClose(): void {
    clearTimeout(this.nextTry)
  }

  /** What is stored shows until the back end has answered, which is asked until it does. */
  async getUserInfo(pause = shortestPause): Promise<void> {
    const stored = this.storage.getUserInfoData()
    if (stored.username !== undefined) this.show(stored)

    const { answer: user, text } = await ask(getMe, {})
    // Somebody else may have signed in while this was under way.
    if (locator.maybeFind(MineInfoLogic) !== this) return
    if (!user) {
      this.nextTry = setTimeout(() => void this.getUserInfo(Math.min(pause * 2, longestPause)), pause)
      return
    }
    this.show(user)
    this.storage.setUserInfoData(text)
    const analytics = locator.find(AnalyticsManager)
    if (user.id) analytics.setUserId(user.id)
    analytics.event(AnalyticEvent.uploadUserId)
  }

  async signOut(): Promise<void> {
    LoadingUtil.show()
    await signOut()
    LoadingUtil.dismiss()
  }

  private show(user: UserInfoModel): void {
    this.userInfoModel = user
  }
}

session.owns(MineInfoLogic)
