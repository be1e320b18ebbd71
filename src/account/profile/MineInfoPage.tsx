import { observer } from 'mobx-react-lite'
import { type ReactNode, useLayoutEffect, useState } from 'react'
import { Api } from '../../core/environment/Api'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { languages } from '../../l10n/languages'
import { S } from '../../l10n/S'
import { canChooseAccessory } from '../../platform/bluetooth/chooseAccessory'
import { creditHistoryPage, ownQrCodePage, referralPage } from '../../routes/pages'
import { plansPage } from '../../routes/plansPage'
import { showGenderPicker } from '../../ui/dialogs/showGenderPicker'
import { useSwipeToClose } from '../../ui/dialogs/useSwipeToClose'
import { PhotoUtils } from '../../ui/media/PhotoUtils'
import { openUrl } from '../../ui/media/web/openUrl'
import type { SvgName } from '../../ui/pictures/SvgName'
import { svgUrl } from '../../ui/pictures/svgUrl'
import { useRetryWhenOnline } from '../../ui/screen/useRetryWhenOnline'
import { NetworkImage } from '../../ui/widgets/images/NetworkImage'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { MineInfoLogic } from '../../user/MineInfoLogic'
import { TeenModeLogic } from '../../user/TeenModeLogic'
import { BlueToothManager } from '../../voice/BlueToothManager'
import {
  deleteAccountPage,
  editUsernamePage,
  languageSettingsPage,
  signOutDialog,
  teenModePage,
} from '../pages'
import { BirthDatePicker } from './BirthDatePicker'
import styles from './MineInfoPage.module.css'

/** The user's profile: avatar, plan and credits, personal info, settings, and signing out. */
export const MineInfoPage = observer(function MineInfoPage() {
  const [logic] = useState(() => locator.find(MineInfoLogic))
  const sheet = useSwipeToClose<HTMLDivElement>()
  // Updates the avatar and plan from storage before the first paint, because other pages may have changed them.
  useLayoutEffect(() => {
    logic.syncAvatarFromStorage()
    void logic.getUserSubscribeInfo()
  }, [logic])
  useRetryWhenOnline(logic.hasPlanLoadFailed ? () => void logic.getUserSubscribeInfo() : undefined)
  return (
    <div ref={sheet} className={styles.page} style={{ backgroundImage: `url("${svgUrl('mine_bg')}")` }}>
      <header className={styles.bar}>
        <button type="button" aria-label={S.current.close} onClick={() => navigator.pop()}>
          <SvgIcon name="ic_mine_close" size={24} />
        </button>
        <h1>{S.current.profile}</h1>
        <button
          type="button"
          className={styles.ownCode}
          aria-label={S.current.myQrCode}
          onClick={() => void ownQrCodePage.open()}
        >
          <SvgIcon name="icon_qr" size={24} />
        </button>
      </header>
      <div className={styles.content}>
        <Avatar logic={logic} />
        <PlanSection logic={logic} />
        <button
          type="button"
          className={styles.invite}
          onClick={() => void referralPage.open().then(() => logic.getUserSubscribeInfo())}
        >
          <SvgIcon name="invite_gift" size={24} />
          <span>{S.current.inviteToGetCredits}</span>
          <SvgIcon name="mine_right_black" size={16} />
        </button>
        <PersonalInfoSection logic={logic} />
        <ul className={styles.session}>
          <li>
            <button type="button" onClick={() => void signOutDialog.open()}>
              <SvgIcon name="icon_signout_white" size={20} />
              {S.current.signOut}
            </button>
          </li>
          <li>
            <button
              type="button"
              className={styles.danger}
              onClick={() => void deleteAccountPage.open({ onConfirm: () => void logic.getUserDelete() })}
            >
              <SvgIcon name="delete_red" size={20} />
              {S.current.deleteAccount}
            </button>
          </li>
        </ul>
        <p className={styles.version}>Rilk {logic.version}</p>
      </div>
    </div>
  )
})

const Avatar = observer(function Avatar({ logic }: { logic: MineInfoLogic }) {
  const defaultAvatar = <img src={svgUrl('icon_unregistered_user')} alt="" className={styles.defaultAvatar} />
  const changeAvatar = () => PhotoUtils.openAlbumAndCamera(([path]) => path && void logic.setUserAvatar(path))
  return (
    <button type="button" className={styles.avatar} onClick={() => void changeAvatar()}>
      <span className={styles.photo}>
        <NetworkImage url={logic.avatarUrl} width={80} height={80} radius={12} errorView={defaultAvatar} />
        {logic.userInfoModel.authentication && <img src={svgUrl('ic_big_v')} alt="" />}
      </span>
      <span className={styles.edit}>
        <SvgIcon name="mine_avatar_edit" size={16} />
        {S.current.edit}
      </span>
    </button>
  )
})

const PlanSection = observer(function PlanSection({ logic }: { logic: MineInfoLogic }) {
  const { planInfo, hasPlanLoadFailed } = logic
  return (
    <section className={styles.plan} style={{ backgroundImage: `url("${svgUrl('mine_upgrade_bg')}")` }}>
      <div className={styles.balance}>
        <button
          type="button"
          className={styles.credits}
          onClick={() =>
            void (planInfo ? creditHistoryPage.open({ planInfo }) : logic.getUserSubscribeInfo())
          }
        >
          <strong>{planInfo ? formatCredits(planInfo.totalCredits) : '…'}</strong>
          {planInfo || !hasPlanLoadFailed ? S.current.credits : S.current.retry}
          <SvgIcon name="icon_arrow_right" size={16} />
        </button>
        <span className={styles.planName}>
          <SvgIcon name="mine_free" size={20} />
          {planInfo?.userPlanName ?? '…'}
        </span>
      </div>
      <button
        type="button"
        className={styles.upgrade}
        style={{ backgroundImage: `url("${svgUrl('mine_bg_upgrade')}")` }}
        onClick={() => void plansPage.open().then(() => logic.getUserSubscribeInfo())}
      >
        <strong>{S.current.upgradePlan}</strong>
        <span>{S.current.viewPlan}</span>
        <img src={svgUrl('icon_diamond')} alt="" />
      </button>
    </section>
  )
})

const PersonalInfoSection = observer(function PersonalInfoSection({ logic }: { logic: MineInfoLogic }) {
  const { username = '', email = '', birthDate = '', gender = '' } = logic.userInfoModel
  const hasEmail = email !== '' && email !== 'null'
  const bluetooth = locator.put(BlueToothManager, () => new BlueToothManager())
  const { isOpen } = locator.put(TeenModeLogic, () => new TeenModeLogic())
  const changeGender = async () => {
    const choice = await showGenderPicker(gender)
    if (choice) await logic.updateUserSexAndBirthday({ gender: choice.backendValue })
  }
  const openDocument = (title: string, path: string) => openUrl({ title, url: Api.baseWebUrl + path })
  return (
    <section>
      <h2 className={styles.caption}>{S.current.personalInfo}</h2>
      <ul className={styles.rows}>
        <SettingsRow
          icon="mine_user_white"
          label={S.current.username}
          value={username}
          onTap={() => editUsernamePage.open({ name: username })}
        />
        {hasEmail && <SettingsRow icon="mine_email_white" label={S.current.email} value={email} />}
        <SettingsRow
          icon="mine_birthday_white"
          label={S.current.birthday}
          value={formatBirthDate(birthDate)}
          overlayControl={
            <BirthDatePicker
              label={S.current.birthday}
              date={birthDate}
              onSelect={(birthday) => void logic.updateUserSexAndBirthday({ birthday })}
            />
          }
        />
        <SettingsRow
          icon="mine_sex_white"
          label={S.current.gender}
          value={genderLabel(gender)}
          onTap={changeGender}
        />
        <SettingsRow
          icon="mine_language_white"
          label={S.current.interfaceLanguage}
          value={languages[S.language]}
          onTap={() => languageSettingsPage.open()}
        />
        <SettingsRow
          icon="mine_terms_white"
          label={S.current.termsOfService}
          value={S.current.view}
          onTap={() => openDocument(S.current.termsOfService, '/terms')}
        />
        <SettingsRow
          icon="mine_policy_white"
          label={S.current.privacyPolicy}
          value={S.current.view}
          onTap={() => openDocument(S.current.privacyPolicy, '/privacy')}
        />
        <SettingsRow
          icon="setting_teen_mode"
          label={S.current.teenMode}
          value={isOpen ? S.current.enabled : S.current.disabled}
          onTap={() => teenModePage.open({ isTurningOn: !isOpen })}
          trailing={<i className={styles.switch} data-on={isOpen} />}
        />
        {canChooseAccessory() && (
          <SettingsRow
            icon="icon_mic_on"
            label={S.current.connectTheAiHeadsetAndChatWithZorviAtAnyTime}
            value={bluetooth.isConnected ? S.current.connected : S.current.notConnected}
            onTap={() => bluetooth.pickHeadset()}
          />
        )}
      </ul>
    </section>
  )
})

interface RowProps {
  icon: SvgName
  label: string
  value: string
  onTap?: () => unknown
  trailing?: ReactNode
  /** Covers the whole row and receives its taps. */
  overlayControl?: ReactNode
}

function SettingsRow({ icon, label, value, onTap, trailing, overlayControl }: RowProps) {
  const isTappable = Boolean(onTap || overlayControl)
  const content = (
    <>
      <SvgIcon name={icon} size={24} />
      <span className={styles.value}>
        <small>{label}</small>
        {value}
      </span>
      {trailing ?? (isTappable && <SvgIcon name="mine_right_black" size={16} />)}
    </>
  )
  return (
    <li>
      {onTap ? (
        <button type="button" onClick={() => void onTap()}>
          {content}
        </button>
      ) : (
        <div data-tap={overlayControl ? '' : undefined}>{content}</div>
      )}
      {overlayControl}
    </li>
  )
}

const formatCredits = (credits: string) =>
  /^-?\d+$/.test(credits) ? Number(credits).toLocaleString(S.language) : credits

function formatBirthDate(date: string): string {
  if (!date) return '-'
  if (!/^\d{4}-\d\d-\d\d$/.test(date)) return date
  // Without a time, the date would be parsed as UTC.
  const day = new Date(`${date}T12:00`)
  if (Number.isNaN(day.getTime())) return date
  // Same calendar as the date picker. The Thai default counts years from the Buddhist era.
  const parts = { day: 'numeric', month: 'long', year: 'numeric', calendar: 'gregory' } as const
  return day.toLocaleDateString(S.language, parts)
}

function genderLabel(gender: string): string {
  const names: Record<string, string> = {
    male: S.current.male,
    female: S.current.female,
    'non-binary': S.current.nonbinary,
  }
  return names[gender.toLowerCase()] ?? (gender || '-')
}
