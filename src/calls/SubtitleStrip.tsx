/*
 * Shows the speaker and text of the latest line, or a loading text until there is one. It renders
 * nothing while the user hasn't joined the call or its subtitles are off. As an observer, it
 * follows changes of the observables it reads.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../l10n/S'
import type { GroupCallStatus } from './GroupCallStatus'
import styles from './SubtitleStrip.module.css'

/** The latest subtitle of the user's call, in one line below the group's chat. */
export const SubtitleStrip = observer(function SubtitleStrip({
  groupCallStatus,
}: {
  groupCallStatus: GroupCallStatus
}) {
  const { joinedCall } = groupCallStatus
  if (!joinedCall?.areSubtitlesShown) return null
  const { latestLine } = joinedCall.subtitles
  return (
    <p className={styles.strip}>
      {latestLine ? (
        <>
          <b>{latestLine.speaker.username}</b>：
          <span>
            <bdi>{latestLine.content}</bdi>
          </span>
        </>
      ) : (
        S.current.transcriptionEnabledLoadingData
      )}
    </p>
  )
})
