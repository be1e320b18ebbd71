import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { claimPointerEvent, useDrag } from '../../gestures/useDrag'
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

/** The image that the brush paints on. Strokes stay visible when another tool is selected. */
export const GestureImageWidget = observer(function GestureImageWidget({ item, tool }: Props) {
  const [brush] = useState(() => new ImageEditBrushManager())
  const [isLoaded, setLoaded] = useState(false)
  useEffect(() => {
    void NetImagePreload.checkAndPreload(item.url).then(setLoaded)
  }, [item.url])

  const pointOf = ({ clientX, clientY, currentTarget }: PointerEvent) => {
    const { left, top } = (currentTarget as Element).getBoundingClientRect()
    return { x: clientX - left, y: clientY - top }
  }
  const canvasRef = useDrag({
    shouldStart(event) {
      if (tool !== 'brush') return false
      claimPointerEvent(event)
      brush.onPanDown(pointOf(event))
      return true
    },
    onMove: (_, event) => brush.onPanUpdate(pointOf(event)),
    onEnd: (_, __, event) => brush.onPanUpdate(pointOf(event)),
  })
  return (
    <div className={styles.image}>
      <ViewerImage item={item} />
      {isLoaded && (
        <svg ref={canvasRef} className={styles.strokes} aria-hidden>
          {brush.strokes.map((stroke, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: strokes are only added
            <polyline key={index} points={stroke.map(({ x, y }) => `${x},${y}`).join(' ')} />
          ))}
        </svg>
      )}
    </div>
  )
})
