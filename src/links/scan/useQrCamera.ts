import { type RefObject, useEffect, useState } from 'react'
import { openCameraStream } from '../../platform/media/Camera'
import { useIsPageVisible } from '../../ui/screen/useIsPageVisible'

/** How long the phone rests between two looks, in milliseconds. */
const scanInterval = 80

/** Shows what the rear camera sees while the page is in sight, and has it looked at again and again. */
export function useQrCamera(
  view: RefObject<HTMLVideoElement | null>,
  glance: (view: HTMLVideoElement) => Promise<void>,
): { isPermissionDenied: boolean } {
  const [isRefused, setRefused] = useState(false)
  const isOn = useIsPageVisible()
  useEffect(() => {
    if (!isOn) return
    let timer: ReturnType<typeof setTimeout> | undefined
    let isWanted = true
    const opening = openCameraStream('rear', 1920, 1080)
    const look = async () => {
      // Before its first picture there is nothing to look at.
      const video = view.current
      if (video && video.readyState >= HTMLMediaElement.HAVE_CURRENT_DATA)
        await glance(video).catch(reportError)
      if (isWanted) timer = setTimeout(look, scanInterval)
    }
    opening.then(
      (stream) => {
        if (!isWanted || !view.current) return
        // The user may have been to the phone's settings and allowed it.
        setRefused(false)
        view.current.srcObject = stream
        void look()
      },
      () => isWanted && setRefused(true),
    )
    return () => {
      isWanted = false
      clearTimeout(timer)
      const stop = (stream: MediaStream) => {
        for (const track of stream.getTracks()) track.stop()
      }
      opening.then(stop, () => {})
    }
  }, [view, isOn, glance])
  return { isPermissionDenied: isRefused }
}
