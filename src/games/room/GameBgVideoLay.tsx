/*
 * Lends a place on the page to a video element that a shared player owns: an empty div receives
 * the player's current element.
 */
import { observer } from 'mobx-react-lite'
import { useLayoutEffect, useRef } from 'react'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import { gameBackgroundVideo } from '../../platform/media/VideoPlayerManager'

/** Shows the video element of `gameBackgroundVideo`. */
export const GameBgVideoLay = observer(function GameBgVideoLay({ className }: { className?: string }) {
  const container = useRef<HTMLDivElement>(null)
  // Read during rendering, because an observer doesn't track what its effects read.
  const { controllerVersion } = gameBackgroundVideo

  // biome-ignore lint/correctness/useExhaustiveDependencies: each version has another element
  useLayoutEffect(() => {
    container.current!.replaceChildren(gameBackgroundVideo.initOrCancelDispose().element)
  }, [controllerVersion])
  useLayoutEffect(() => appLifecycle.observe((state) => gameBackgroundVideo.setAppLifecycleState(state)), [])

  return <div ref={container} className={className} />
})
