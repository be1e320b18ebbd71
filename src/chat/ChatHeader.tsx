/*
 * Fills the app bar of a group chat from the screen model: title, persona badges and actions. The
 * values are read inside a MobX observer, so a change to an observable one redraws the bar. Taps
 * either go back to the model, which opens the member picker, or open a page directly.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../l10n/S'
import { groupSettingsPage, memberProfilePage } from '../routes/pages'
import { ComAppBar } from '../ui/widgets/ComAppBar'
import { PersonaBadges } from '../ui/widgets/PersonaBadges'
import { SvgIcon } from '../ui/widgets/SvgIcon'
import { TapHigh } from '../ui/widgets/TapHigh'
import styles from './ChatHeader.module.css'
import type { ChatScreenModel } from './ChatScreenModel'

/** Title bar of a chat, with buttons for a voice call and the group's settings. */
export const ChatHeader = observer(function ChatHeader({ screen }: { screen: ChatScreenModel }) {
  const { group } = screen
  const { name, memberCount, isZorviGroup, assistant } = group
  // The fallback object keeps the destructuring from throwing for a group without a persona; all
  // three badge values are then undefined.
  const { MBTI, Gender, Zodiac } = group.zorviPersona?.dataKey ?? {}
  // A group "Trip" with 5 members is titled "Trip (5)"; with a count of 0 or 1 the name stands
  // alone. The call button goes away while there is a call to join.
  return (
    <ComAppBar
      title={memberCount > 1 && !isZorviGroup ? `${name} (${memberCount})` : name}
      titleFontWeight={400}
      titleSpacing={16}
      exceedMaxLinesReplaceTitle={isZorviGroup ? undefined : `${S.current.groupchat}(${memberCount})`}
      isAssistantChat={isZorviGroup}
      badges={<PersonaBadges mbti={MBTI} gender={Gender} zodiac={Zodiac} />}
      onTitlePressed={assistant && (() => void memberProfilePage.open({ person: assistant, group }))}
      actions={
        <>
          {screen.calls.audioChatEnabled && !screen.groupCallStatus.canJoin && (
            <TapHigh
              className={styles.action}
              aria-label={S.current.voice}
              onTap={() => screen.openCallPicker()}
            >
              <SvgIcon name="ic_call_rtc" size={24} />
            </TapHigh>
          )}
          <TapHigh
            className={styles.action}
            aria-label={S.current.more}
            onTap={() => void groupSettingsPage.open({ group })}
          >
            <SvgIcon name="ic_group_chat_more" size={24} />
          </TapHigh>
        </>
      }
    />
  )
})
