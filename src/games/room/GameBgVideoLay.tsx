import { observer } from 'mobx-react-lite'
import { useLayoutEffect, useRef } from 'react'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import { videoPlayerManager } from '../../platform/media/VideoPlayerManager'

/** Shows the video element of `videoPlayerManager`. */
export const GameBgVideoLay = observer(function GameBgVideoLay({ className }: { className?: string }) {
  const container = useRef<HTMLDivElement>(null)
  const { controllerVersion } = videoPlayerManager

  // biome-ignore lint/correctness/useExhaustiveDependencies: each version has another element
  useLayoutEffect(() => {
    container.current!.replaceChildren(videoPlayerManager.initOrCancelDispose().element)
  }, [controllerVersion])
  useLayoutEffect(() => appLifecycle.observe((state) => videoPlayerManager.setAppLifecycleState(state)), [])

  return <div ref={container} className={className} />
})
