import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { designWidth, scaledFontSize, scaledLength } from '../look/scaledLength'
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
  /** Replaces the back button if `showLeading` is false. */
  leading?: ReactNode
  leadingColor?: string
  leadingWidth?: number
  /** Called by the back button, which closes the page by default. */
  onPop?: () => void
  showLeading?: boolean
  /** Replaces `title` and all its options. */
  titleWidget?: ReactNode
}

interface TitleProps {
  title?: string
  /** While this is false, "Retrieving..." and a spinner replace the title. Only for conversations. */
  isConnected?: boolean
  /** Truncates a long title in the middle, and ignores `isConnected`. The default if `isConnected` is missing. */
  truncatesMiddle?: boolean
  /** Shown instead of a title that doesn't fit. */
  exceedMaxLinesReplaceTitle?: string
  /** The user's own chat with the assistant. Only there, the title can be tapped and shows `badges`. */
  isAssistantChat?: boolean
  /** `PersonaBadges` next to the title. */
  badges?: ReactNode
  onTitlePressed?: () => void
  textColor?: string
  titleFontSize?: number
  titleFontWeight?: number
  /** Free space on each side of the title. */
  titleSpacing?: number
}

/** App bar with a back button, the title and actions. */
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
  // Limits how much the browser's font size setting enlarges the title, because the bar's height is fixed.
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
  const [displayedTitle, setDisplayedTitle] = useState(title)

  // Runs after every render, because the elements next to the title may have changed.
  useLayoutEffect(() =>
    observeSize(headerOf(heading.current!), () => {
      const element = heading.current!
      const { space, unit } = measureTitleSpace(element)
      const isBarHidden = !space
      if (isBarHidden) return setDisplayedTitle(title)
      const maxWidth = space - 2 * titleSpacing * unit
      // Most titles fit, and then this is cheaper than measuring the text.
      const fitsAsDisplayed = displayedTitle === title && element.scrollWidth < maxWidth
      if (fitsAsDisplayed) return setDisplayedTitle(title)
      // The computed `font` shorthand is empty in forced-colors mode.
      const { fontWeight, fontSize, fontFamily } = getComputedStyle(element)
      const font = `${fontWeight} ${fontSize} ${fontFamily}`
      if (!TextMiddleEslipUtil.didExceedMaxLinesText(title, font, maxWidth)) return setDisplayedTitle(title)
      const truncatedWidth = space - titleSpacing * unit
      setDisplayedTitle(
        exceedMaxLinesReplaceTitle || TextMiddleEslipUtil.getMiddleEllipsisText(title, font, truncatedWidth),
      )
    }),
  )

  return (
    <>
      <h1 ref={heading} aria-label={title}>
        {displayedTitle}
      </h1>
      {isAssistantChat && badges}
    </>
  )
}

const headerOf = (heading: HTMLElement) => heading.closest('header')!

/** Space for the title's text and size of a design unit, in px. Both are 0 while the bar isn't displayed. */
function measureTitleSpace(heading: HTMLElement) {
  const bar = headerOf(heading)
  const unit = bar.clientWidth / designWidth
  const sides = [...bar.querySelectorAll<HTMLElement>(`.${styles.side}`)]
  const badges = heading.nextElementSibling
  const badgesWidth = badges ? badges.clientWidth + 12 * unit : 0
  return {
    space: sides.reduce((space, side) => space - side.offsetWidth, bar.clientWidth - badgesWidth),
    unit,
  }
}
