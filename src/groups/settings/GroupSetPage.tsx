/*
 * Puts the settings of one chat together from cards and switches. A single `GroupChatSetLogic`
 * lives as long as the page: it loads on mounting, carries out the changes and is passed to the
 * pages for names, files and sharing, so that they work on the same state. What is shown comes
 * mostly from the observable group, so a change made on one of those pages appears here without a
 * reload. If a load leaves gaps, a footer offers to try again.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { createPageUsageReporter } from '../../core/createPageUsageReporter'
import { trackVisibleTime } from '../../core/navigator/trackVisibleTime'
import { useOwnRoute } from '../../core/navigator/useOwnRoute'
import { S } from '../../l10n/S'
import type { GroupChat } from '../../model/group/GroupChat'
import { askToConfirm } from '../../ui/dialogs/askToConfirm'
import { useRetryWhenOnline } from '../../ui/screen/useRetryWhenOnline'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { CustomButton } from '../../ui/widgets/CustomButton'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { Switch } from '../../ui/widgets/Switch'
import { GroupFilesPreviewSection } from '../files/GroupFilesPreviewSection'
import { editGroupNamePage, editOwnAliasPage, groupFilesPage, shareGroupPage } from '../pages'
import { ZorviPersonaPreviewSection } from '../persona/ZorviPersonaPreviewSection'
import { GroupChatSetLogic } from './GroupChatSetLogic'
import { GroupMemberSection } from './GroupMemberSection'
import styles from './GroupSetPage.module.css'
import { SettingCard, SettingRow } from './SettingRow'

/** Group settings. The user's own chat with the assistant only has those that apply to it. */
export const GroupSetPage = observer(function GroupSetPage({ group }: { group: GroupChat }) {
  // The initializer runs on the first render only, so later renders keep the same logic and its
  // loading state. It also stays tied to the group passed at that time.
  const [logic] = useState(() => new GroupChatSetLogic(group))
  // `void` drops the promise, because an effect may return nothing but a cleanup function.
  useEffect(() => void logic.load(), [logic])
  // Retries even if nothing is missing here, because the pages opened from here wait for the same data.
  useRetryWhenOnline(() => void logic.load({ isAutoRetry: true }))
  const page = useOwnRoute()
  // Returns the result of `trackVisibleTime` on purpose: React runs it as the cleanup when the
  // page goes away.
  useEffect(() => trackVisibleTime(page, createPageUsageReporter('group_setting')), [page])

  const leave = () =>
    void askToConfirm({
      content: S.current.leavingGroupChatGroupname(group.name),
      note: S.current.otherGroupMembersWontBeNotifiedWhenYouLeave,
      confirmText: S.current.leave,
      // Nothing here needs to navigate, because `exitGroup` closes the group's pages itself after
      // a success. After a failure, the settings stay open.
      onConfirmKeepOpen: () => void logic.exitGroup(),
    })
  // The parts behind `!group.isZorviGroup` concern other people: members, names, the QR code and
  // leaving. Until the current member is known, the alias row shows '…' and a tap loads the data
  // again, since the editor would start with an empty alias. The footer disappears during a retry,
  // because `hasMissingData` is false while loading.
  return (
    <div className={styles.page}>
      <ComAppBar title={S.current.chatSettings} />
      <div className={styles.cards}>
        {!group.isZorviGroup && <GroupMemberSection logic={logic} />}
        <ZorviPersonaPreviewSection group={group} />
        {!group.isZorviGroup && (
          <SettingCard>
            <SettingRow
              title={S.current.myAliasInGroup}
              onTap={() => void (group.currentMember ? editOwnAliasPage.open({ logic }) : logic.load())}
            >
              {group.currentMember ? logic.myAlias : '…'}
            </SettingRow>
            <SettingRow title={S.current.groupName} onTap={() => void editGroupNamePage.open({ logic })}>
              {group.name}
            </SettingRow>
          </SettingCard>
        )}
        <GroupFilesPreviewSection files={group.files} onTap={() => void groupFilesPage.open({ logic })} />
        {!group.isZorviGroup && (
          <SettingCard>
            <SettingRow title={S.current.qrCode} onTap={() => void shareGroupPage.open({ logic })}>
              <SvgIcon name="icon_qr" size={20} />
            </SettingRow>
          </SettingCard>
        )}
        <SettingCard>
          <Switch className={styles.toggle} isOn={group.isMuted} onToggle={() => void logic.toggleMute()}>
            {S.current.muteNotifications}
          </Switch>
          <Switch className={styles.toggle} isOn={group.isPinned} onToggle={() => void logic.togglePin()}>
            {S.current.pinChat}
          </Switch>
        </SettingCard>
        {!group.isZorviGroup && (
          <CustomButton type="primary" onPressed={leave}>
            {S.current.leave}
          </CustomButton>
        )}
      </div>
      {logic.hasMissingData && (
        <footer className={styles.incomplete}>
          <p>{S.current.contentFailedToLoad}</p>
          <CustomButton type="outlined" onPressed={() => void logic.load()}>
            {S.current.retry}
          </CustomButton>
        </footer>
      )}
    </div>
  )
})
