import { observer } from 'mobx-react-lite'
import { useLayoutEffect, useRef } from 'react'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import { videoPlayerManager } from '../../platform/media/VideoPlayerManager'

/** The place of the film that `videoPlayerManager` plays; it fills its box. */
export const GameBgVideoLay = observer(function GameBgVideoLay({ className }: { className?: string }) {
  const place = useRef<HTMLDivElement>(null)
  const { controllerVersion } = videoPlayerManager

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new version means another element
  useLayoutEffect(() => {
    place.current!.replaceChildren(videoPlayerManager.initOrCancelDispose().element)
  }, [controllerVersion])
  useLayoutEffect(() => appLifecycle.observe((state) => videoPlayerManager.setAppLifecycleState(state)), [])

  return <div ref={place} className={className} />
})
