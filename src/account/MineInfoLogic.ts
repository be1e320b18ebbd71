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

/** The signed-in user's own record, as far as this phone knows it. */
export class MineInfoLogic {
  userInfoModel: UserInfoModel = {}

  private readonly storage = locator.find(StorageService)

  constructor() {
    makeObservable<this, 'show'>(this, { userInfoModel: observableRef, show: action })
  }

  onInit(): void {
    void this.getUserInfo()
  }

  /** What is stored shows until the back end has answered, and stays when it doesn't. */
  async getUserInfo(): Promise<void> {
    const stored = this.storage.getUserInfoData()
    if (stored.username !== undefined) this.show(stored)

    const reply = await locator.find(ApiProvider).get('/api/auth/me')
    const user = userIn(reply.status === 200 ? reply.body : undefined)
    // Somebody else may have signed in while this was under way.
    if (!user || locator.maybeFind(MineInfoLogic) !== this) return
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
