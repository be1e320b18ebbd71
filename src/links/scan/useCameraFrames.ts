import { type RefObject, useEffect, useState } from 'react'
import { openCameraStream } from '../../platform/media/Camera'
import { useIsOwnPageVisible } from '../../ui/screen/useIsOwnPageVisible'

/** Pause between two scans, in ms. */
const scanInterval = 80

/** Shows the rear camera while the page is visible, and keeps scanning its frames. */
export function useCameraFrames(
  view: RefObject<HTMLVideoElement | null>,
  handleFrame: (view: HTMLVideoElement) => Promise<void>,
): { isPermissionDenied: boolean } {
  const [isPermissionDenied, setPermissionDenied] = useState(false)
  const isVisible = useIsOwnPageVisible()
  useEffect(() => {
    if (!isVisible) return
    let timer: ReturnType<typeof setTimeout> | undefined
    let isActive = true
    const opening = openCameraStream('rear', 1920, 1080)
    const scanNextFrame = async () => {
      // The video may not have a frame yet.
      const video = view.current
      if (video && video.readyState >= HTMLMediaElement.HAVE_CURRENT_DATA)
        await handleFrame(video).catch(reportError)
      if (isActive) timer = setTimeout(scanNextFrame, scanInterval)
    }
    opening.then(
      (stream) => {
        if (!isActive || !view.current) return
        // The user may have allowed the camera in the phone's settings.
        setPermissionDenied(false)
        view.current.srcObject = stream
        void scanNextFrame()
      },
      () => isActive && setPermissionDenied(true),
    )
    return () => {
      isActive = false
      clearTimeout(timer)
      const stop = (stream: MediaStream) => {
        for (const track of stream.getTracks()) track.stop()
      }
      opening.then(stop, () => {})
    }
  }, [view, isVisible, handleFrame])
  return { isPermissionDenied }
}
