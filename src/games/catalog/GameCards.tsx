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
  /** The animated image or video. */
  imageUrl: string
  /** The still image, which stays below the animated one. Empty if the game has none. */
  thumbnailUrl: string
  canAnimate: boolean
  onTap: () => void
  /** Distance of the activity badge from the top and right edges. */
  badgeMargin?: number
  isShowChat?: boolean
}

/** Card for a character on the home page, or for any game in the catalog. */
export const GameHomeAiItemLay = observer(function GameHomeAiItemLay({
  isShowChat = true,
  name,
  description,
  ...card
}: Props) {
  return (
    <GameCard {...card}>
      {isShowChat ? (
        <>
          <h3 className={styles.centered}>{name}</h3>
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

/** Card for a plot on the home page. */
export const GameHomeItemLay = observer(function GameHomeItemLay({ name, ...card }: Props) {
  return (
    <GameCard {...card} className={styles.plot}>
      <h3 className={styles.centered}>{name}</h3>
      <CallToAction text={S.current.playNow} />
    </GameCard>
  )
})

/** Looks like a button, but the whole card is one. Longer text gets a smaller font. */
function CallToAction({ text }: { text: string }) {
  // Chinese, Japanese and Korean characters are about twice as wide.
  const letters = text.replace(/[\u1100-\u11ff\u2e80-\uffef]/g, 'mm').length
  return (
    <span className={styles.button} style={{ '--letters': letters } as CSSProperties}>
      {text}
    </span>
  )
}

interface CardProps extends Omit<Props, 'name' | 'isShowChat' | 'description'> {
  className?: string | undefined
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
  const canUseImageAsStill = !isLowRam && !isVideoUrl(imageUrl)
  const stillUrl = thumbnailUrl || (canUseImageAsStill ? imageUrl : '')
  const hasAnimation = imageUrl !== '' && imageUrl !== stillUrl
  // Games without a still image are always animated.
  const isAnimated = hasAnimation && !isLowRam && (canAnimate || !stillUrl)
  return (
    <TapHigh className={`${styles.card} ${className}`} onTap={onTap} data-moving={isAnimated || undefined}>
      <div className={styles.picture}>
        <GameThumbnailImage url={stillUrl} />
        {isAnimated && <AnimatedImage key={imageUrl} url={imageUrl} />}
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
