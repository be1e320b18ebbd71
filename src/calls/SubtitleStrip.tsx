import { observer } from 'mobx-react-lite'
import { S } from '../l10n/S'
import type { GroupVoice } from './GroupVoice'
import styles from './SubtitleStrip.module.css'

/** The newest words of the call that the user is in, in one line under the group's conversation. */
export const SubtitleStrip = observer(function SubtitleStrip({ voice }: { voice: GroupVoice }) {
  const { call } = voice
  if (!call?.areSubtitlesShown) return null
  const { current } = call.subtitles
  return (
    <p className={styles.strip}>
      {current ? (
        <>
          <b>{current.speaker.username}</b>：{/* Its end stays in sight. */}
          <span>
            <bdi>{current.content}</bdi>
          </span>
        </>
      ) : (
        S.current.transcriptionEnabledLoadingData
      )}
    </p>
  )
})
