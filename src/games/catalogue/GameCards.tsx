import '@fontsource/dm-serif-display/latin-400.css'
import { observer } from 'mobx-react-lite'
import type { CSSProperties, ReactNode } from 'react'
import { DeviceUtil } from '../../core/DeviceUtil'
import { formatShort } from '../../core/format/formatShort'
import { S } from '../../l10n/S'
import { scaledLength } from '../../ui/look/scaledLength'
import { BuildShimmerContainer } from '../../ui/widgets/images/BuildShimmerContainer'
import { NetworkImage } from '../../ui/widgets/images/NetworkImage'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { AnimatedImage, isVideoUrl } from './AnimatedImage'
import styles from './GameCards.module.css'

interface Props {
  name: string
  description?: string
  activityValue: number
  /** The moving picture. */
  imageUrl: string
  /** Stands there at once, and stays beneath the moving one. Empty where the game has none. */
  thumbnailUrl: string
  canAnimate: boolean
  onTap: () => void
  /** From the top and the right. */
  badgeMargin?: number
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
          <CallToAction text={S.current.chat} />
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
      <CallToAction text={S.current.playNow} />
    </GameCard>
  )
})

/** It goes with the card; a long text is written smaller. */
function CallToAction({ text }: { text: string }) {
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
  badgeMargin = 6,
  children,
  onTap,
  imageUrl,
  thumbnailUrl,
  canAnimate,
}: CardProps) {
  const isLowRam = DeviceUtil.isLowRamDevice()
  const still = thumbnailUrl || (isLowRam || isVideoUrl(imageUrl) ? '' : imageUrl)
  // A film is also better than nothing.
  const isMoving = (canAnimate || !still) && !isLowRam && imageUrl !== '' && imageUrl !== still
  return (
    <TapHigh className={`${styles.card} ${className}`} onTap={onTap} data-moving={isMoving || undefined}>
      <div className={styles.picture}>
        <GameThumbnailImage url={still} />
        {isMoving && <AnimatedImage key={imageUrl} url={imageUrl} />}
      </div>
      <div className={styles.panel}>{children}</div>
      {/* Last, so that the card's accessible name starts with the game's */}
      <span
        className={styles.fire}
        style={{ top: scaledLength(badgeMargin), right: scaledLength(badgeMargin) }}
      >
        <SvgIcon name="game_fire" size={14} />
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
