import { type ReactNode, type Ref, useImperativeHandle, useRef } from 'react'
import { scaledLength } from '../../look/scaledLength'

export interface ShakeWidgetState {
  /** Does nothing during a shake. */
  shake(): void
}

interface Props {
  ref: Ref<ShakeWidgetState>
  children: ReactNode
}

/** Shakes its child sideways to point out that something is missing there. */
export function ShakeWidget({ ref, children }: Props) {
  const view = useRef<HTMLDivElement>(null)
  const animation = useRef<Animation>(null)

  useImperativeHandle(ref, () => ({
    shake() {
      if (animation.current?.playState === 'running') return
      const keyframes = [0, 10, -10, 10, -10, 0].map((step) => ({
        transform: `translateX(${scaledLength(step)})`,
      }))
      animation.current = view.current!.animate(keyframes, 500)
    },
  }))
  return <div ref={view}>{children}</div>
}
