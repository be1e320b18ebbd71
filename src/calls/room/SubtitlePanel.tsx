import { observer } from 'mobx-react-lite'
import { type SyntheticEvent, useEffect, useRef } from 'react'
import { S } from '../../l10n/S'
import { assistantRtcId } from '../../model/call/rtcUsers'
import { CommonErrorWidget } from '../../ui/widgets/CommonErrorWidget'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import type { Subtitle, Subtitles } from '../call/Subtitles'
import styles from './SubtitlePanel.module.css'

/** Delay before the panel scrolls back to the newest line, in ms. */
const autoScrollDelay = 5000

/** Live subtitles. Scrolls back to the newest line after the user has read earlier ones. */
export const SubtitlePanel = observer(function SubtitlePanel({ subtitles }: { subtitles: Subtitles }) {
  const autoScrollTimer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(
    () => () => {
      clearTimeout(autoScrollTimer.current)
      subtitles.isScrolledBack = false
    },
    [subtitles],
  )
  const isTouched = useRef(false)
  const scheduleAutoScroll = ({ currentTarget: view }: SyntheticEvent) => {
    clearTimeout(autoScrollTimer.current)
    // No smooth scrolling, because a new line would stop it before the end.
    autoScrollTimer.current = setTimeout(() => view.scrollTo({ top: 0 }), autoScrollDelay)
  }
  const handleTouchEnd = (event: SyntheticEvent) => {
    isTouched.current = false
    scheduleAutoScroll(event)
  }
  return (
    <div
      className={styles.panel}
      onScroll={(event) => {
        const { currentTarget: view } = event
        // The list is reversed, so `scrollTop` is 0 at the newest line and negative above it. Prevents scrolling past
        // the newest line, as in a chat.
        if (view.scrollTop > 0) view.scrollTop = 0
        const isScrolledBack = view.scrollTop < -1
        // Scrolled with the keyboard or the scroll bar. Only on the first event, because scroll anchoring fires one for
        // each new word.
        const hasJustScrolledBack = isScrolledBack && !subtitles.isScrolledBack
        if (hasJustScrolledBack && !isTouched.current) scheduleAutoScroll(event)
        subtitles.isScrolledBack = isScrolledBack
      }}
      onTouchStart={() => {
        clearTimeout(autoScrollTimer.current)
        isTouched.current = true
      }}
      onTouchEnd={handleTouchEnd}
      onTouchCancel={handleTouchEnd}
      onWheel={scheduleAutoScroll}
    >
      {subtitles.lines.length === 0 ? (
        <p className={styles.hint}>{S.current.transcriptionEnabledLoadingData}</p>
      ) : (
        <ul className={styles.lines}>
          {subtitles.lines.map((line) => (
            <CommonErrorWidget key={line.key} resetKey={line}>
              <SubtitleLine line={line} />
            </CommonErrorWidget>
          ))}
        </ul>
      )}
    </div>
  )
})

/** A component of its own, so that a new word only re-renders this line. */
const SubtitleLine = observer(function SubtitleLine({ line }: { line: Subtitle }) {
  const { content, speaker } = line
  return (
    <li className={styles.line}>
      <GroupMemberAvatar
        avatarUrl={speaker.avatarUrl}
        isAssistant={speaker.rtcUserId === assistantRtcId}
        width={24}
        height={24}
        radius={12}
      />
      <p>
        <b>{speaker.username}</b> {content}
      </p>
    </li>
  )
})
