/*
 * Shows the row of reactions in the menu of a pressed message and reports the chosen one. A tap
 * selects an emoji directly, while a slide first highlights the emoji under the finger and selects
 * it on release. Both ways end in the same function, which also logs the reaction.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useRef, useState } from 'react'
import { AnalyticsManager } from '../../../core/AnalyticsManager'
import { locator } from '../../../core/ServiceLocator'
import { AnalyticEvent } from '../../../platform/analytics/AnalyticEvent'
import { vibration } from '../../../platform/vibration/vibration'
import { useDrag } from '../../../ui/gestures/useDrag'
import { SvgIcon } from '../../../ui/widgets/SvgIcon'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import { type ReactionKey, reactionKeys } from '../../reactions/EmojiHelper'
import { reactionEmojis } from '../reactions/reactionEmojis'
import styles from './NewsZanPopup.module.css'

interface Props {
  onSelect: (emoji: ReactionKey) => void
  /** Index of the user's current reaction in `reactionKeys`. */
  currentSelectEmoIndex?: number | undefined
}

/** The emojis to react with. Users can tap one, or slide over them and release. */
export const NewsZanPopup = observer(function NewsZanPopup({ onSelect, currentSelectEmoIndex }: Props) {
  const capsule = useRef<HTMLDivElement>(null)
  const [hoverIndex, setHoverIndex] = useState<number>()
  // Holds the same index as the state above, but can be read at once by the drag callbacks,
  // without waiting for a render.
  const slideIndex = useRef<number>(undefined)
  const updateSlideIndex = (index: number | undefined) => {
    slideIndex.current = index
    setHoverIndex(index)
  }
  const select = (index: number) => {
    locator.find(AnalyticsManager).event(AnalyticEvent.groupChatUserReacted)
    onSelect(reactionKeys[index]!)
  }
  const handleSlide = (event: PointerEvent) => {
    const { left, width } = capsule.current!.getBoundingClientRect()
    // Maps the horizontal position to an index. With six emojis in a capsule 300 px wide that
    // starts at 20, x = 175 gives floor(155 / 300 * 6) = 3. The vertical position doesn't matter.
    const index = Math.floor(((event.clientX - left) / width) * reactionKeys.length)
    // Beyond the ends, the index has no reaction, so the last highlighted emoji stays chosen.
    // Skipping an unchanged index limits the vibration to one per emoji entered.
    if (index === slideIndex.current || !reactionKeys[index]) return
    updateSlideIndex(index)
    vibration.vibrate(10)
  }
  const attach = useDrag({
    onMove: (_, event) => handleSlide(event),
    onEnd(_, __, { type }) {
      // A drag that ends in another way, such as `pointercancel`, selects nothing. The comparison
      // with undefined matters because 0 is a valid index.
      if (type === 'pointerup' && slideIndex.current !== undefined) select(slideIndex.current)
      updateSlideIndex(undefined)
    },
  })
  // What `attach` returns serves as the cleanup of the effect.
  useEffect(() => attach(capsule.current), [attach])
  return (
    <div ref={capsule} className={styles.capsule}>
      {reactionKeys.map((key, index) => (
        <TapHigh
          key={key}
          className={styles.emoji}
          aria-label={reactionEmojis[key].name()}
          aria-pressed={index === currentSelectEmoIndex}
          data-hovered={index === hoverIndex}
          onTap={() => select(index)}
        >
          <SvgIcon name={reactionEmojis[key].icon} size={32} />
        </TapHigh>
      ))}
    </div>
  )
})
