import { observer } from 'mobx-react-lite'
import { type RefObject, useEffect, useRef } from 'react'
import { S } from '../../l10n/S'
import { assistantRtcId } from '../../model/call/rtcUsers'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import type { Subtitle, Subtitles } from '../call/Subtitles'
import styles from './SubtitlePanel.module.css'

/** What is said, as it is said. */
export const SubtitlePanel = observer(function SubtitlePanel({ subtitles }: { subtitles: Subtitles }) {
  const list = useRef<HTMLUListElement>(null)
  return (
    <div className={styles.panel}>
      {subtitles.lines.length === 0 && (
        <p className={styles.hint}>{S.current.transcriptionEnabledLoadingData}</p>
      )}
      <ul ref={list} className={styles.lines}>
        {subtitles.lines.map((line) => (
          <Line key={line.key} line={line} list={list} />
        ))}
      </ul>
    </div>
  )
})

/** Draws itself anew with each word, and nothing else. */
const Line = observer(function Line({
  line,
  list,
}: {
  line: Subtitle
  list: RefObject<HTMLUListElement | null>
}) {
  const { content, speaker } = line
  // biome-ignore lint/correctness/useExhaustiveDependencies: with every word
  useEffect(() => {
    const timer = setTimeout(
      () => list.current?.scrollTo({ top: list.current.scrollHeight, behavior: 'smooth' }),
      200,
    )
    return () => clearTimeout(timer)
  }, [content, list])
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
