import '@fontsource/dm-serif-display/latin-400.css'
import { observer } from 'mobx-react-lite'
import type { CSSProperties, ReactNode } from 'react'
import { DeviceUtil } from '../../core/DeviceUtil'
import { formatShort } from '../../core/format/formatShort'
import { S } from '../../l10n/S'
import { units } from '../../ui/look/units'
import { BuildShimmerContainer } from '../../ui/widgets/images/BuildShimmerContainer'
import { NetworkImage } from '../../ui/widgets/images/NetworkImage'
import { PictureIcon } from '../../ui/widgets/PictureIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import styles from './GameCards.module.css'
import { isFilm, MovingPicture } from './MovingPicture'

interface Props {
  name: string
  description?: string
  activityValue: number
  /** The moving picture. */
  imageUrl: string
  /** Stands there at once, and stays beneath the moving one. Empty where the game has none. */
  thumbnailUrl: string
  mayMove: boolean
  onTap: () => void
  /** From the top and the right. */
  fireMargin?: number
  isShowChat?: boolean
}

/** Somebody to meet, or any game of the catalogue. */
export const GameHomeAiItemLay = observer(function GameHomeAiItemLay({
  isShowChat = true,
  name,
  description,
  ...card
}: Props) {
  return (
    <GameCard {...card} className={styles.character}>
      {isShowChat ? (
        <>
          <h3 className={styles.centred}>{name}</h3>
          <Invitation text={S.current.chat} />
        </>
      ) : (
        <>
          <h3>{name}</h3>
          <p>{description}</p>
        </>
      )}
    </GameCard>
  )
})

/** A plot to play. */
export const GameHomeItemLay = observer(function GameHomeItemLay({ name, ...card }: Props) {
  return (
    <GameCard {...card} className={styles.plot}>
      <h3 className={styles.centred}>{name}</h3>
      <Invitation text={S.current.playNow} />
    </GameCard>
  )
})

/** It goes with the card; a long text is written smaller. */
function Invitation({ text }: { text: string }) {
  // Those of Japan, China and Korea are about twice as wide.
  const letters = text.replace(/[\u1100-\u11ff\u2e80-\uffef]/g, 'mm').length
  return (
    <span className={styles.button} style={{ '--letters': letters } as CSSProperties}>
      {text}
    </span>
  )
}

interface CardProps extends Omit<Props, 'name' | 'isShowChat' | 'description'> {
  className: string | undefined
  children: ReactNode
}

function GameCard({
  className = '',
  activityValue,
  fireMargin = 6,
  children,
  onTap,
  imageUrl,
  thumbnailUrl,
  mayMove,
}: CardProps) {
  const isLowRam = DeviceUtil.isLowRamDevice()
  const still = thumbnailUrl || (isLowRam || isFilm(imageUrl) ? '' : imageUrl)
  // A film is also better than nothing.
  const isMoving = (mayMove || !still) && !isLowRam && imageUrl !== '' && imageUrl !== still
  return (
    <TapHigh className={`${styles.card} ${className}`} onTap={onTap} data-moving={isMoving || undefined}>
      <div className={styles.picture}>
        <GameThumbnailImage url={still} />
        {isMoving && <MovingPicture key={imageUrl} url={imageUrl} />}
      </div>
      <div className={styles.panel}>{children}</div>
      {/* Last, so that the card's accessible name starts with the game's */}
      <span className={styles.fire} style={{ top: units(fireMargin), right: units(fireMargin) }}>
        <PictureIcon name="game_fire" size={14} />
        {formatShort(activityValue)}
      </span>
    </TapHigh>
  )
}

export function GameThumbnailImage({ url }: { url: string }) {
  const shimmer = <BuildShimmerContainer tone="grey" />
  const errorView = DeviceUtil.isLowRamDevice() && shimmer
  return url ? <NetworkImage url={url} placeholder={shimmer} errorView={errorView} /> : shimmer
}
