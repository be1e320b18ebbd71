import { observer } from 'mobx-react-lite'
import { type SyntheticEvent, useEffect, useRef } from 'react'
import { S } from '../../l10n/S'
import { assistantRtcId } from '../../model/call/rtcUsers'
import { CommonErrorWidget } from '../../ui/widgets/CommonErrorWidget'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import type { Subtitle, Subtitles } from '../call/Subtitles'
import styles from './SubtitlePanel.module.css'

/** So long somebody may go on reading, in milliseconds. */
const autoScrollDelay = 5000

/** What is said, as it is said. */
export const SubtitlePanel = observer(function SubtitlePanel({ subtitles }: { subtitles: Subtitles }) {
  const reading = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(
    () => () => {
      clearTimeout(reading.current)
      subtitles.isScrolledBack = false
    },
    [subtitles],
  )
  const isTouched = useRef(false)
  const followSoon = ({ currentTarget: view }: SyntheticEvent) => {
    clearTimeout(reading.current)
    // At once: a line that comes while it scrolls smoothly would hold it short of the end.
    reading.current = setTimeout(() => view.scrollTo({ top: 0 }), autoScrollDelay)
  }
  const letGo = (event: SyntheticEvent) => {
    isTouched.current = false
    followSoon(event)
  }
  return (
    <div
      className={styles.panel}
      onScroll={(event) => {
        const { currentTarget: view } = event
        // Beyond the end, as in a conversation.
        if (view.scrollTop > 0) view.scrollTop = 0
        const isReadBack = view.scrollTop < -1
        // By key or scroll bar. Not with each scroll: each new word scrolls, too, to hold what is read.
        if (isReadBack && !subtitles.isScrolledBack && !isTouched.current) followSoon(event)
        subtitles.isScrolledBack = isReadBack
      }}
      onTouchStart={() => {
        clearTimeout(reading.current)
        isTouched.current = true
      }}
      onTouchEnd={letGo}
      onTouchCancel={letGo}
      onWheel={followSoon}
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

/** Draws itself anew with each word, and nothing else. */
const SubtitleLine = observer(function Line({ line }: { line: Subtitle }) {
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
