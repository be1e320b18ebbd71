/*
 * Loads an image and, after a failure, remounts NetworkImage under a new key to try again while
 * the placeholder stays in view. The count per URL lives in ImageRetryController, so several views
 * of one URL use up the retries together.
 */
import { type ReactNode, useState } from 'react'
import { BuildShimmerContainer } from './BuildShimmerContainer'
import { FailedMediaIcon } from './FailedMediaIcon'
import { ImageRetryController, maxImageRetries } from './ImageRetryController'
import { NetworkImage } from './NetworkImage'

interface Props {
  url: string
  width?: number
  height?: number
  fit?: 'cover' | 'contain' | 'fill'
  borderRadius?: number
  placeholder?: ReactNode
  errorView?: ReactNode
}

/**
 * Marks the mount whose failure is final. Starting from a count of zero, a failing URL goes
 * through attempts 0, 1, 2, 3, 4 and then -1.
 */
const finalAttempt = -1

/** Image that retries immediately, up to five times, before it shows the error view. */
export function ShimmerCacheNetworkImage({
  url,
  width = 100,
  height = 100,
  borderRadius = 0,
  placeholder = <BuildShimmerContainer width={width} height={height} />,
  errorView = <FailedMediaIcon />,
  fit,
}: Props) {
  const [attempt, setAttempt] = useState(0)
  const isLastAttempt = attempt === finalAttempt || !url

  const retryOrGiveUp = () => {
    // Clears the shared count, so the next view of this URL can retry again.
    if (isLastAttempt) return ImageRetryController.reset(url)
    const canRetry = ImageRetryController.increaseRetry(url) < maxImageRetries
    setAttempt(canRetry ? attempt + 1 : finalAttempt)
  }
  return (
    <NetworkImage
      key={`${attempt}--${url}`}
      url={url}
      width={width}
      height={height}
      fit={fit}
      radius={borderRadius}
      placeholder={placeholder}
      errorView={isLastAttempt ? errorView : placeholder}
      onFailed={retryOrGiveUp}
    />
  )
}
