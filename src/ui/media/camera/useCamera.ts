import { type RefObject, useEffect, useRef, useState } from 'react'
import { Camera } from '../../../platform/media/Camera'
import { useIsOwnPageVisible } from '../../screen/useIsOwnPageVisible'

/** Shows the camera's stream in `view` while the page is visible. `camera` is undefined until it has started. */
export function useCamera(
  lens: 'front' | 'rear',
  view: RefObject<HTMLVideoElement | null>,
): { camera: Camera | undefined; isDenied: boolean } {
  const [camera, setCamera] = useState<Camera>()
  const [isDenied, setDenied] = useState(false)
  const closing = useRef<Promise<void>>(undefined)
  const isPageVisible = useIsOwnPageVisible()
  useEffect(() => {
    // Try again when the user comes back: another app may have used the camera, or permission was granted meanwhile.
    if (!isPageVisible) setDenied(false)
    if (!isPageVisible || isDenied) return
    let isActive = true
    // Wait until the previous camera is closed, because many phones can open only one at a time.
    const opening = Promise.resolve(closing.current).then(() => Camera.open(lens))
    opening.then(
      (camera) => {
        if (!isActive || !view.current) return
        view.current.srcObject = camera.stream
        setCamera(camera)
      },
      () => isActive && setDenied(true),
    )
    return () => {
      isActive = false
      setCamera(undefined)
      closing.current = opening.then((camera) => camera.close()).catch(() => {})
    }
  }, [lens, view, isPageVisible, isDenied])
  return { camera, isDenied }
}
