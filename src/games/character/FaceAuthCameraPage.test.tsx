// @vitest-environment jsdom
import { act, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { S } from '../../l10n/S'
import { FaceDetector } from '../../platform/faces/FaceDetector'
import { Camera } from '../../platform/media/Camera'
import { FaceAuthCameraPage } from './FaceAuthCameraPage'

// Guards two rules of the page's detection loop: it waits while the video has no size yet, and one
// slow detection at the start must not switch face checking off.
test('keeps checking faces if the camera starts late and the first detection is slow', async () => {
  await S.load('en')
  vi.useFakeTimers()
  vi.spyOn(Camera, 'open').mockResolvedValue({ lens: 'front', close: async () => {} } as unknown as Camera)
  // Twice the page's limit of 1500 ms. Later detections take 50 ms.
  let detectionMs = 3000
  const detectFace = async () => {
    await new Promise((resolve) => setTimeout(resolve, detectionMs))
    detectionMs = 50
    return undefined
  }
  vi.spyOn(FaceDetector, 'open').mockResolvedValue({ detectFace } as unknown as FaceDetector)
  const videoWidth = vi.spyOn(HTMLVideoElement.prototype, 'videoWidth', 'get').mockReturnValue(0)

  render(<FaceAuthCameraPage />)
  // React renders the open camera at the end of the first `act`.
  for (const _ of [1, 2]) await act(() => vi.advanceTimersByTimeAsync(1000))
  videoWidth.mockReturnValue(640)
  await act(() => vi.advanceTimersByTimeAsync(10_000))
  // No face is ever found, so the button stays disabled as long as the detector is in use. Had the
  // page given the detector up, any photo would count as framed and the button would be enabled.
  expect(screen.getByRole<HTMLButtonElement>('button', { name: S.current.takePhoto }).disabled).toBe(true)
})
