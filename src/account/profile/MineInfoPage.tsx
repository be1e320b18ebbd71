import { observer } from 'mobx-react-lite'
import { type ReactNode, useLayoutEffect, useState } from 'react'
import { Api } from '../../core/environment/Api'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { languages } from '../../l10n/languages'
import { S } from '../../l10n/S'
import { canChooseAccessory } from '../../platform/bluetooth/chooseAccessory'
import { invitationCenterPage, mineQrcodePage, subscribeUsageLogPage } from '../../routes/pages'
import { subscribeMemberPage } from '../../routes/subscribeMemberPage'
import { showGenderPicker } from '../../ui/dialogs/showGenderPicker'
import { useSheetDrag } from '../../ui/dialogs/useSheetDrag'
import { PhotoUtils } from '../../ui/media/PhotoUtils'
import { openWebPage } from '../../ui/media/web/openWebPage'
import type { PictureName } from '../../ui/pictures/PictureName'
import { picture } from '../../ui/pictures/picture'
import { useRetryOnline } from '../../ui/screen/useRetryOnline'
import { NetworkImage } from '../../ui/widgets/images/NetworkImage'
import { PictureIcon } from '../../ui/widgets/PictureIcon'
import { MineInfoLogic } from '../../user/MineInfoLogic'
import { TeenModeLogic } from '../../user/TeenModeLogic'
import { BlueToothManager } from '../../voice/BlueToothManager'
import { accountDeletePage, mineLanguagePage, mineSetName, signOutDialog, teenModePage } from '../pages'
import { BirthDatePicker } from './BirthDatePicker'
import styles from './MineInfoPage.module.css'

/** The user: picture, plan and credits, personal data, and what can be done with the account. */
export const MineInfoPage = observer(function MineInfoPage() {
  const [logic] = useState(() => locator.find(MineInfoLogic))
  const sheet = useSheetDrag<HTMLDivElement>()
  // Before anything shows: the phone may know better since.
  useLayoutEffect(() => {
    logic.syncAvatarFromStorage()
    void logic.getUserSubscribeInfo()
  }, [logic])
  useRetryOnline(logic.hasPlanFailed ? () => void logic.getUserSubscribeInfo() : undefined)
  return (
    <div ref={sheet} className={styles.page} style={{ backgroundImage: `url("${picture('mine_bg')}")` }}>
      <header className={styles.bar}>
        <button type="button" aria-label={S.current.close} onClick={() => navigator.pop()}>
          <PictureIcon name="ic_mine_close" size={24} />
        </button>
        <h1>{S.current.profile}</h1>
        <button
          type="button"
          className={styles.ownCode}
          aria-label={S.current.myQrCode}
          onClick={() => void mineQrcodePage.open()}
        >
          <PictureIcon name="icon_qr" size={24} />
        </button>
      </header>
      <div className={styles.content}>
        <Avatar logic={logic} />
        <Plan logic={logic} />
        <button
          type="button"
          className={styles.invite}
          onClick={() => void invitationCenterPage.open().then(() => logic.getUserSubscribeInfo())}
        >
          <PictureIcon name="invite_gift" size={24} />
          <span>{S.current.inviteToGetCredits}</span>
          <PictureIcon name="mine_right_black" size={16} />
        </button>
        <PersonalData logic={logic} />
        <ul className={styles.session}>
          <li>
            <button type="button" onClick={() => void signOutDialog.open()}>
              <PictureIcon name="icon_signout_white" size={20} />
              {S.current.signOut}
            </button>
          </li>
          <li>
            <button
              type="button"
              className={styles.danger}
              onClick={() => void accountDeletePage.open({ onConfirm: () => void logic.getUserDelete() })}
            >
              <PictureIcon name="delete_red" size={20} />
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
  const nobody = <img src={picture('icon_unregistered_user')} alt="" className={styles.nobody} />
  const change = () => PhotoUtils.openAlbumAndCamera(([path]) => path && void logic.setUserAvatar(path))
  return (
    <button type="button" className={styles.avatar} onClick={() => void change()}>
      <span className={styles.photo}>
        <NetworkImage url={logic.avatarUrl} width={80} height={80} radius={12} errorView={nobody} />
        {logic.userInfoModel.authentication && <img src={picture('ic_big_v')} alt="" />}
      </span>
      <span className={styles.edit}>
        <PictureIcon name="mine_avatar_edit" size={16} />
        {S.current.edit}
      </span>
    </button>
  )
})

const Plan = observer(function Plan({ logic }: { logic: MineInfoLogic }) {
  const { planInfo, hasPlanFailed } = logic
  return (
    <section className={styles.plan} style={{ backgroundImage: `url("${picture('mine_upgrade_bg')}")` }}>
      <div className={styles.balance}>
        <button
          type="button"
          className={styles.credits}
          onClick={() =>
            void (planInfo ? subscribeUsageLogPage.open({ planInfo }) : logic.getUserSubscribeInfo())
          }
        >
          <strong>{planInfo ? grouped(planInfo.totalCredits) : '…'}</strong>
          {planInfo || !hasPlanFailed ? S.current.credits : S.current.retry}
          <PictureIcon name="icon_arrow_right" size={16} />
        </button>
        <span className={styles.planName}>
          <PictureIcon name="mine_free" size={20} />
          {planInfo?.userPlanName ?? '…'}
        </span>
      </div>
      <button
        type="button"
        className={styles.upgrade}
        style={{ backgroundImage: `url("${picture('mine_bg_upgrade')}")` }}
        onClick={() => void subscribeMemberPage.open().then(() => logic.getUserSubscribeInfo())}
      >
        <strong>{S.current.upgradePlan}</strong>
        <span>{S.current.viewPlan}</span>
        <img src={picture('icon_diamond')} alt="" />
      </button>
    </section>
  )
})

const PersonalData = observer(function PersonalData({ logic }: { logic: MineInfoLogic }) {
  const { username = '', email = '', birthDate = '', gender = '' } = logic.userInfoModel
  const accessories = locator.put(BlueToothManager, () => new BlueToothManager())
  const { isOpen } = locator.put(TeenModeLogic, () => new TeenModeLogic())
  const changeGender = async () => {
    const choice = await showGenderPicker(gender)
    if (choice) await logic.updateUserSexAndBirthday({ gender: choice.api })
  }
  const openPaper = (title: string, path: string) => openWebPage({ title, url: Api.baseWebUrl + path })
  return (
    <section>
      <h2 className={styles.caption}>{S.current.personalInfo}</h2>
      <ul className={styles.rows}>
        <Row
          icon="mine_user_white"
          caption={S.current.username}
          value={username}
          onTap={() => mineSetName.open({ name: username })}
        />
        {email && email !== 'null' && <Row icon="mine_email_white" caption={S.current.email} value={email} />}
        <Row
          icon="mine_birthday_white"
          caption={S.current.birthday}
          value={dateText(birthDate)}
          control={
            <BirthDatePicker
              label={S.current.birthday}
              date={birthDate}
              onPicked={(birthday) => void logic.updateUserSexAndBirthday({ birthday })}
            />
          }
        />
        <Row
          icon="mine_sex_white"
          caption={S.current.gender}
          value={genderText(gender)}
          onTap={changeGender}
        />
        <Row
          icon="mine_language_white"
          caption={S.current.interfaceLanguage}
          value={languages[S.language]}
          onTap={() => mineLanguagePage.open()}
        />
        <Row
          icon="mine_terms_white"
          caption={S.current.termsOfService}
          value={S.current.view}
          onTap={() => openPaper(S.current.termsOfService, '/terms')}
        />
        <Row
          icon="mine_policy_white"
          caption={S.current.privacyPolicy}
          value={S.current.view}
          onTap={() => openPaper(S.current.privacyPolicy, '/privacy')}
        />
        <Row
          icon="setting_teen_mode"
          caption={S.current.teenMode}
          value={isOpen ? S.current.enabled : S.current.disabled}
          onTap={() => teenModePage.open({ isTurningOn: !isOpen })}
          end={<i className={styles.switch} data-on={isOpen} />}
        />
        {canChooseAccessory() && (
          <Row
            icon="icon_mic_on"
            caption={S.current.connectTheAiHeadsetAndChatWithZorviAtAnyTime}
            value={accessories.isConnected ? S.current.connected : S.current.notConnected}
            onTap={() => accessories.pick()}
          />
        )}
      </ul>
    </section>
  )
})

interface RowProps {
  icon: PictureName
  caption: string
  value: string
  onTap?: () => unknown
  end?: ReactNode
  /** Lies over the whole row and takes its taps. */
  control?: ReactNode
}

function Row({ icon, caption, value, onTap, end, control }: RowProps) {
  const opens = Boolean(onTap || control)
  const content = (
    <>
      <PictureIcon name={icon} size={24} />
      <span className={styles.value}>
        <small>{caption}</small>
        {value}
      </span>
      {end ?? (opens && <PictureIcon name="mine_right_black" size={16} />)}
    </>
  )
  return (
    <li>
      {onTap ? (
        <button type="button" onClick={() => void onTap()}>
          {content}
        </button>
      ) : (
        <div data-tap={control ? '' : undefined}>{content}</div>
      )}
      {control}
    </li>
  )
}

const grouped = (credits: string) =>
  /^-?\d+$/.test(credits) ? Number(credits).toLocaleString(S.language) : credits

function dateText(date: string): string {
  if (!date) return '-'
  const day = new Date(/^\d{4}-\d\d-\d\d$/.test(date) ? `${date}T12:00` : Number.NaN)
  if (Number.isNaN(day.getTime())) return date
  // Thai would count from another year than the picker does.
  const parts = { day: 'numeric', month: 'long', year: 'numeric', calendar: 'gregory' } as const
  return day.toLocaleDateString(S.language, parts)
}

function genderText(gender: string): string {
  const names: Record<string, string> = {
    male: S.current.male,
    female: S.current.female,
    'non-binary': S.current.nonbinary,
  }
  return names[gender.toLowerCase()] ?? (gender || '-')
}
