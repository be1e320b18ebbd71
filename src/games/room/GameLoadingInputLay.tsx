/*
 * Covers the time between opening a game and having one to play. The room's creation status drives
 * it: "none" unmounts the view, which then fades out as a copy, "running" shows progress, and
 * other values offer a retry.
 */
import { observer } from 'mobx-react-lite'
import { useLayoutEffect, useRef } from 'react'
import { S } from '../../l10n/S'
import { useRetryWhenOnline } from '../../ui/screen/useRetryWhenOnline'
import { ZorviThinkingWidget } from '../../ui/widgets/motion/ZorviThinkingWidget'
import { fadeOutClone } from '../fadeOutClone'
import styles from './GameLoadingInputLay.module.css'
import type { GameRoom } from './GameRoom'

/** Shows the introduction while the game is being created, and a button to retry if that fails. */
export const GameLoadingInputLay = observer(function GameLoadingInputLay({ room }: { room: GameRoom }) {
  return room.creationStatus === 'none' ? null : <GameCreationStatus room={room} />
})

const GameCreationStatus = observer(function GameCreationStatus({ room }: { room: GameRoom }) {
  const { creationStatus, introduction } = room
  const view = useRef<HTMLDivElement>(null)
  // A layout effect's cleanup runs while the element is still in the document and the ref is set.
  // The cleanup of a normal effect would come too late to copy it.
  useLayoutEffect(() => () => fadeOutClone(view.current!, 1000), [])
  // "lost" is retried without a tap once the phone is online again. Other failures wait for the
  // button.
  useRetryWhenOnline(
    creationStatus === 'lost' ? () => void room.createGame({ isAutoRetry: true }) : undefined,
  )
  return (
    <div ref={view} className={styles.view}>
      {introduction && (
        <section className={styles.introduction}>
          <h2>{S.current.introduction}</h2>
          <p>{introduction}</p>
        </section>
      )}
      {creationStatus === 'running' ? (
        <ZorviThinkingWidget isCustomText text={S.current.theGameIsBeingCreatedPleaseWait} />
      ) : (
        <button type="button" className={styles.retry} onClick={() => void room.createGame()}>
          {S.current.tryAgain}
        </button>
      )}
    </div>
  )
})
