import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { scaledFontSize, scaledLength } from '../look/scaledLength'
import { observeSize } from '../screen/observeSize'
import styles from './ComAppBar.module.css'
import { Spinner } from './Spinner'
import { SvgIcon } from './SvgIcon'
import { TapHigh } from './TapHigh'
import { TextMiddleEslipUtil } from './text/TextMiddleEslipUtil'

interface Props extends TitleProps {
  actions?: ReactNode
  backgroundColor?: string
  height?: number
  /** Stands at the start instead of the back button, when that is switched off. */
  leading?: ReactNode
  leadingColor?: string
  leadingWidth?: number
  /** What the back button does instead of closing the page. */
  onPop?: () => void
  showLeading?: boolean
  /** Takes the place of the title that the bar would build. */
  titleWidget?: ReactNode
}

interface TitleProps {
  title?: string
  /** Given, the title says so while the messaging connection is down. */
  isConnected?: boolean
  /** Shortens the title in its middle, even when `isConnected` is given. */
  truncatesMiddle?: boolean
  /** Shown instead of a title that does not fit. */
  exceedMaxLinesReplaceTitle?: string
  /** The assistant's own chat: its title can be tapped and leaves room for the badges. */
  isAssistantChat?: boolean
  /** Beside the title; see PersonaBadges. */
  badges?: ReactNode
  onTitlePressed?: () => void
  textColor?: string
  titleFontSize?: number
  titleFontWeight?: number
  /** Room kept free at either side of the title. */
  titleSpacing?: number
}

/** The bar at the top of a page: a way back, the title, and what else the page offers. */
export function ComAppBar({
  actions,
  backgroundColor,
  height = 56,
  leading,
  leadingColor = '#fff',
  leadingWidth,
  onPop = () => navigator.pop(),
  showLeading = true,
  titleWidget,
  ...title
}: Props) {
  return (
    <header className={styles.bar} style={{ backgroundColor }}>
      <div className={styles.tools} style={{ height: scaledLength(height) }}>
        <div className={styles.side} style={{ width: leadingWidth && scaledLength(leadingWidth) }}>
          {showLeading ? <BackButton color={leadingColor} onTap={onPop} /> : leading}
        </div>
        {titleWidget ?? <Title {...title} />}
        <div className={`${styles.side} ${styles.actions}`}>{actions}</div>
      </div>
    </header>
  )
}

function BackButton({ color, onTap }: { color: string; onTap: () => void }) {
  return (
    <TapHigh className={styles.back} onTap={onTap} aria-label={S.current.back}>
      <SvgIcon name="icon_back" size={28} color={color} />
    </TapHigh>
  )
}

function Title({ textColor = '#fff', titleFontSize = 16, titleFontWeight = 600, ...title }: TitleProps) {
  const isTappable = title.isAssistantChat && title.onTitlePressed
  // The bar has no room for much more.
  const fontSize = `min(${scaledFontSize(titleFontSize)}, ${scaledLength(titleFontSize * 1.12)})`
  const isMeasured = title.isConnected === undefined || title.truncatesMiddle
  return (
    <TapHigh
      className={styles.title}
      style={{ color: textColor, fontSize, fontWeight: titleFontWeight }}
      onTap={isTappable ? title.onTitlePressed : undefined}
    >
      {isMeasured ? title.title && <MeasuredTitle {...title} /> : <ConnectionTitle {...title} />}
    </TapHigh>
  )
}

function ConnectionTitle({ title, isConnected }: TitleProps) {
  return (
    <>
      {!isConnected && <Spinner size={18} />}
      <h1 className={styles.cut}>{isConnected ? title : S.current.retrieving}</h1>
    </>
  )
}

function MeasuredTitle({
  title = '',
  exceedMaxLinesReplaceTitle,
  isAssistantChat,
  badges,
  titleSpacing = 50,
}: TitleProps) {
  const heading = useRef<HTMLHeadingElement>(null)
  const [shown, setShown] = useState(title)

  // After every drawing: what stands beside the title may have changed.
  useLayoutEffect(() =>
    observeSize(headerOf(heading.current!), () => {
      const element = heading.current!
      const { room, unit } = measureTitleSpace(element)
      const free = room - 2 * titleSpacing * unit
      // Most titles are seen to fit as they stand.
      if (!room || (shown === title && element.scrollWidth < free)) return setShown(title)
      // `font` itself is empty where people have chosen their own colours.
      const { fontWeight, fontSize, fontFamily } = getComputedStyle(element)
      const font = `${fontWeight} ${fontSize} ${fontFamily}`
      if (!TextMiddleEslipUtil.didExceedMaxLinesText(title, font, free)) return setShown(title)
      const width = room - titleSpacing * unit
      setShown(exceedMaxLinesReplaceTitle || TextMiddleEslipUtil.getMiddleEllipsisText(title, font, width))
    }),
  )

  return (
    <>
      <h1 ref={heading} aria-label={title}>
        {shown}
      </h1>
      {isAssistantChat && badges}
    </>
  )
}

const headerOf = (heading: HTMLElement) => heading.closest('header')!

/** The room that the bar leaves the title's text, in pixels; none while the bar is out of sight. */
function measureTitleSpace(heading: HTMLElement) {
  const bar = headerOf(heading)
  const unit = bar.clientWidth / 393
  const sides = [...bar.querySelectorAll<HTMLElement>(`.${styles.side}`)]
  const badges = heading.nextElementSibling
  const taken = badges ? badges.clientWidth + 12 * unit : 0
  return {
    room: sides.reduce((room, side) => room - side.offsetWidth, bar.clientWidth - taken),
    unit,
  }
}
