/*
 * Turns the state of a `ConversationScreen` into the props of the app bar. The group supplies the
 * title, badges and assistant, while `calls` and `voice` decide whether a call can be started from
 * here. The call button hands over to the screen; the other taps open their pages without it.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../l10n/S'
import { groupSetPage, personInfoPage } from '../routes/pages'
import { ComAppBar } from '../ui/widgets/ComAppBar'
import { PersonaBadges } from '../ui/widgets/PersonaBadges'
import { PictureIcon } from '../ui/widgets/PictureIcon'
import { TapHigh } from '../ui/widgets/TapHigh'
import styles from './ConversationBar.module.css'
import type { ConversationScreen } from './ConversationScreen'

/** Who the conversation is with, and the way to the group's settings. */
export const ConversationBar = observer(function ConversationBar({ screen }: { screen: ConversationScreen }) {
  const { group } = screen
  const { name, memberCount, isZorvi, assistant } = group
  // Persona data may be absent, and destructuring undefined would throw, so an empty object takes
  // its place.
  const { MBTI, Gender, Zodiac } = group.zorviPersona?.dataKey ?? {}
  // The count is shown from two members on, so "Team" with 2 becomes "Team (2)". Without an
  // assistant no title handler is passed. The call button needs `audioChatEnabled` and is left out
  // while `canJoin` is true.
  return (
    <ComAppBar
      title={memberCount > 1 && !isZorvi ? `${name} (${memberCount})` : name}
      titleFontWeight={400}
      titleSpacing={16}
      exceedMaxLinesReplaceTitle={isZorvi ? undefined : `${S.current.groupchat}(${memberCount})`}
      isZorvi={isZorvi}
      badges={<PersonaBadges mbti={MBTI} gender={Gender} zodiac={Zodiac} />}
      onTitlePressed={assistant && (() => void personInfoPage.open({ person: assistant, group }))}
      actions={
        <>
          {screen.calls.audioChatEnabled && !screen.voice.canJoin && (
            <TapHigh
              className={styles.action}
              aria-label={S.current.voice}
              onTap={() => screen.callMembers()}
            >
              <PictureIcon name="ic_call_rtc" size={24} />
            </TapHigh>
          )}
          <TapHigh
            className={styles.action}
            aria-label={S.current.more}
            onTap={() => void groupSetPage.open({ group })}
          >
            <PictureIcon name="ic_group_chat_more" size={24} />
          </TapHigh>
        </>
      }
    />
  )
})
