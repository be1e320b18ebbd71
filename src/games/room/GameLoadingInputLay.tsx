import { observer } from 'mobx-react-lite'
import { useLayoutEffect, useRef } from 'react'
import { S } from '../../l10n/S'
import { useRetryOnline } from '../../ui/screen/useRetryOnline'
import { ZorviThinkingWidget } from '../../ui/widgets/motion/ZorviThinkingWidget'
import { fadeOut } from '../fadeOut'
import styles from './GameLoadingInputLay.module.css'
import type { GameRoom } from './GameRoom'

/** What the game is about, while it is being made. */
export const GameLoadingInputLay = observer(function GameLoadingInputLay({ room }: { room: GameRoom }) {
  return room.creation === 'none' ? null : <Creation room={room} />
})

const Creation = observer(function Creation({ room }: { room: GameRoom }) {
  const { creation, introduction } = room
  const view = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => () => fadeOut(view.current!, 1000), [])
  useRetryOnline(creation === 'lost' ? () => void room.create({ isRepeated: true }) : undefined)
  return (
    <div ref={view} className={styles.view}>
      {introduction && (
        <section className={styles.introduction}>
          <h2>{S.current.introduction}</h2>
          <p>{introduction}</p>
        </section>
      )}
      {creation === 'running' ? (
        <ZorviThinkingWidget isCustomText text={S.current.theGameIsBeingCreatedPleaseWait} />
      ) : (
        <button type="button" className={styles.retry} onClick={() => void room.create()}>
          {S.current.tryAgain}
        </button>
      )}
    </div>
  )
})
