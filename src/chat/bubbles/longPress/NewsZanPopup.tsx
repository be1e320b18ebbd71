/*
 * Offers a row of faces and reports the chosen one to `onSelect`. There are two ways to choose: a
 * tap on a face, or a slide that marks the face under the pointer and chooses it on release. Both
 * end in `select`, which also records the event.
 */
import { observer } from 'mobx-react-lite'
import { type PointerEvent, useRef, useState } from 'react'
import { AnalyticsManager } from '../../../core/AnalyticsManager'
import { locator } from '../../../core/ServiceLocator'
import { AnalyticEvent } from '../../../platform/analytics/AnalyticEvent'
import { vibration } from '../../../platform/vibration/vibration'
import { PictureIcon } from '../../../ui/widgets/PictureIcon'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import { type EmojiKey, emojiKeys } from '../../reactions/EmojiHelper'
import { faces } from '../reactions/faces'
import styles from './NewsZanPopup.module.css'

interface Props {
  onSelect: (face: EmojiKey) => void
  /** The place of the user's present reaction in `emojiKeys`. */
  currentSelectEmoIndex?: number | undefined
}

/** The faces to react with. A finger may tap one, or slide over them and let go. */
export const NewsZanPopup = observer(function NewsZanPopup({ onSelect, currentSelectEmoIndex }: Props) {
  const capsule = useRef<HTMLDivElement>(null)
  // Set while a pressed pointer slides over the row. `release` reads it to choose and then clears
  // it; a cancelled pointer clears it without choosing.
  const [hoverIndex, setHoverIndex] = useState<number>()
  const select = (index: number) => {
    locator.find(AnalyticsManager).event(AnalyticEvent.groupChatUserReacted)
    onSelect(emojiKeys[index]!)
  }
  const slide = (event: PointerEvent) => {
    // A mouse also sends moves while no button is held; those must not mark a face.
    if (event.buttons === 0) return
    const { left, width } = capsule.current!.getBoundingClientRect()
    // The row is divided evenly among the keys. If there were six keys on a width of 300, a
    // pointer 130 from the left would give floor(2.6), which is index 2.
    const index = Math.floor(((event.clientX - left) / width) * emojiKeys.length)
    // Staying on the same face does nothing, so the phone vibrates once for each change. Beyond
    // either end the index finds no key, and the face marked last stays marked.
    if (index === hoverIndex || !emojiKeys[index]) return
    setHoverIndex(index)
    vibration.vibrate(10)
  }
  const release = () => {
    if (hoverIndex !== undefined) select(hoverIndex)
    setHoverIndex(undefined)
  }
  return (
    <div
      ref={capsule}
      className={styles.capsule}
      onPointerMove={slide}
      onPointerUp={release}
      onPointerCancel={() => setHoverIndex(undefined)}
    >
      {emojiKeys.map((key, index) => (
        <TapHigh
          key={key}
          className={styles.face}
          aria-label={faces[key].name()}
          aria-pressed={index === currentSelectEmoIndex}
          data-hovered={index === hoverIndex}
          onTap={() => select(index)}
        >
          <PictureIcon name={faces[key].icon} size={32} />
        </TapHigh>
      ))}
    </div>
  )
})
