import { action, makeObservable, observableRef } from 'mobx'
import { AnalyticsManager } from '../core/AnalyticsManager'
import { ApiProvider } from '../core/ApiProvider'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { UserInfoModel } from '../core/records/UserInfoModel'
import { locator } from '../core/ServiceLocator'
import { session } from '../core/Session'
import { StorageService } from '../core/StorageService'
import { signOut } from '../core/signOut'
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

    const reply = await locator.find(ApiProvider).get('/api/auth/me')
    const user = userIn(reply.status === 200 ? reply.body : undefined)
    // Somebody else may have signed in while this was under way.
    if (locator.maybeFind(MineInfoLogic) !== this) return
    if (!user) {
      this.nextTry = setTimeout(() => void this.getUserInfo(Math.min(pause * 2, longestPause)), pause)
      return
    }
    this.show(user)
    this.storage.setUserInfoData(reply.text)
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

/** Undefined when there is no record, or none that can be read. */
function userIn(body: unknown): UserInfoModel | undefined {
  try {
    return UserInfoModel.fromJson(body)
  } catch {
    return undefined
  }
}
