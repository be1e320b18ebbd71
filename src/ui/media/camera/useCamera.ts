import { type RefObject, useEffect, useRef, useState } from 'react'
import { Camera } from '../../../platform/media/Camera'
import { useIsPageVisible } from '../../screen/useIsPageVisible'

/** Shows what the camera sees while the page is in sight. Until it has started there is none. */
export function useCamera(
  lens: 'front' | 'rear',
  view: RefObject<HTMLVideoElement | null>,
): { camera: Camera | undefined; isDenied: boolean } {
  const [camera, setCamera] = useState<Camera>()
  const [isRefused, setRefused] = useState(false)
  const closed = useRef<Promise<void>>(undefined)
  const isOn = useIsPageVisible()
  useEffect(() => {
    // Another app may have had it, or the user allows it meanwhile.
    if (!isOn) setRefused(false)
    if (!isOn || isRefused) return
    let isWanted = true
    // Many a phone switches on only one at a time.
    const opening = Promise.resolve(closed.current).then(() => Camera.open(lens))
    opening.then(
      (camera) => {
        if (!isWanted || !view.current) return
        view.current.srcObject = camera.stream
        setCamera(camera)
      },
      () => isWanted && setRefused(true),
    )
    return () => {
      isWanted = false
      setCamera(undefined)
      closed.current = opening.then((camera) => camera.close()).catch(() => {})
    }
  }, [lens, view, isOn, isRefused])
  return { camera, isDenied: isRefused }
}
