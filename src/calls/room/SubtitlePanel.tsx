import { observer } from 'mobx-react-lite'
import { useEffect } from 'react'
import { S } from '../../l10n/S'
import { assistantRtcId } from '../../model/call/rtcUsers'
import { CommonErrorWidget } from '../../ui/widgets/CommonErrorWidget'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import type { Subtitle, Subtitles } from '../call/Subtitles'
import styles from './SubtitlePanel.module.css'

/** What is said, as it is said. */
export const SubtitlePanel = observer(function SubtitlePanel({ subtitles }: { subtitles: Subtitles }) {
  useEffect(
    () => () => {
      subtitles.isReadBack = false
    },
    [subtitles],
  )
  return (
    <div
      className={styles.panel}
      onScroll={({ currentTarget: view }) => {
        subtitles.isReadBack = view.scrollTop < -1
      }}
    >
      {subtitles.lines.length === 0 ? (
        <p className={styles.hint}>{S.current.transcriptionEnabledLoadingData}</p>
      ) : (
        <ul className={styles.lines}>
          {subtitles.lines.map((line) => (
            <CommonErrorWidget key={line.key} content={line}>
              <Line line={line} />
            </CommonErrorWidget>
          ))}
        </ul>
      )}
    </div>
  )
})

/** Draws itself anew with each word, and nothing else. */
const Line = observer(function Line({ line }: { line: Subtitle }) {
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
