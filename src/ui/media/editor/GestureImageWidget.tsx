import { observer } from 'mobx-react-lite'
import { type PointerEvent, useEffect, useState } from 'react'
import type { ImageItem } from '../../widgets/images/ImageItem'
import { NetImagePreload } from '../download/NetImagePreload'
import { ViewerImage } from '../viewer/ViewerImage'
import styles from './GestureImageWidget.module.css'
import { ImageEditBrushManager } from './ImageEditBrushManager'
import type { ImageEditMenuEnum } from './ImageEditMenuEnum'

interface Props {
  item: ImageItem
  tool: ImageEditMenuEnum | undefined
}

/** The picture under the finger. What the brush has painted stays while other tools are in use. */
export const GestureImageWidget = observer(function GestureImageWidget({ item, tool }: Props) {
  const [brush] = useState(() => new ImageEditBrushManager())
  const [isLoaded, setLoaded] = useState(false)
  useEffect(() => {
    void NetImagePreload.checkAndPreload(item.url).then(setLoaded)
  }, [item.url])

  const point = ({ clientX, clientY, currentTarget }: PointerEvent) => {
    const { left, top } = currentTarget.getBoundingClientRect()
    return { x: clientX - left, y: clientY - top }
  }
  const down = (event: PointerEvent) => {
    event.currentTarget.setPointerCapture(event.pointerId)
    brush.onPanDown(point(event))
  }
  const move = (event: PointerEvent) => {
    if (event.currentTarget.hasPointerCapture(event.pointerId)) brush.onPanUpdate(point(event))
  }
  const gestures = tool === 'brush' && { onPointerDown: down, onPointerMove: move, onPointerUp: move }
  return (
    <div className={styles.picture}>
      <ViewerImage item={item} />
      {isLoaded && (
        <svg className={styles.strokes} aria-hidden {...gestures}>
          {brush.strokes.map((stroke, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: strokes are only added
            <polyline key={index} points={stroke.map(({ x, y }) => `${x},${y}`).join(' ')} />
          ))}
        </svg>
      )}
    </div>
  )
})
