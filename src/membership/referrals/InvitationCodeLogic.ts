import { makeAutoObservable, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import { redeemInvitationCode } from '../../model/referral/referralEndpoints'
import { appLinks } from '../../platform/appLinks/appLinks'
import { OverlayClaimCreditsManager } from '../../user/plan/OverlayClaimCreditsManager'
import { InvitationCenterLogic } from '../InvitationCenterLogic'

/** Redeems a friend's code. */
export class InvitationCodeLogic {
  code = ''
  /** Shown under the field until the code is changed. */
  error = ''
  isBusy = false

  /** `onRedeemed` is called even if the sheet was closed meanwhile. */
  constructor(private readonly onRedeemed: (code: string) => void) {
    makeAutoObservable<this, 'onRedeemed'>(this, { onRedeemed: false })
  }

  get canConfirm(): boolean {
    return this.code !== '' && !this.isBusy
  }

  onCodeChanged(code: string): void {
    this.code = code
    this.error = ''
  }

  async onConfirm(): Promise<void> {
    if (!this.canConfirm) return
    const { code } = this
    this.isBusy = true
    this.error = ''
    const { data } = await ask(redeemInvitationCode, { code })
    runInAction(() => {
      this.isBusy = false
      if (!data) this.error = S.current.pleaseEnterAValidInvitationCode
      else if (!data.success) this.error = S.current.verificationFailed
    })
    if (!data?.success) return
    // Each user can redeem only one code, so a pending referral link is obsolete now.
    appLinks.unredeemedReferral = undefined
    this.onRedeemed(code)
    OverlayClaimCreditsManager.show(String(data.l1_credits ?? 0), 'invitation')
    locator.maybeFind(InvitationCenterLogic)?.updateReferralRewardState()
  }
}
