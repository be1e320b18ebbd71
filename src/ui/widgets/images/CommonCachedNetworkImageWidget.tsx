/*
 * Shows one picture from a list of equivalent URLs and moves to the next when NetworkImage reports
 * a failure. Failures go into the shared ImageLoadFailureManager, so later mounts try those URLs
 * last.
 */
import { type ReactNode, useState } from 'react'
import { BuildShimmerContainer } from './BuildShimmerContainer'
import { ImageLoadFailureManager } from './ImageLoadFailureManager'
import { NetworkImage } from './NetworkImage'

interface Props {
  /** URLs of the same image, best first. */
  urls: readonly string[]
  width: number
  height: number
  borderRadius?: number
  errorView: ReactNode
}

/** Image with fallback URLs. */
export function CommonCachedNetworkImageWidget({ urls, ...imageProps }: Props) {
  const candidates = urls.filter(Boolean)
  // A changed list remounts the component, which starts again at index 0 with a new sorting.
  return <ImageWithFallbacks key={candidates.join(' ')} urls={candidates} {...imageProps} />
}

function ImageWithFallbacks({ urls, errorView, width, height, borderRadius = 0 }: Props) {
  // Sorted once per mount: recording a failure changes the priorities, and sorting again would
  // make `index` point at a different URL.
  const [sortedUrls] = useState(() => ImageLoadFailureManager.sortUrlsByPriority(urls))
  const [index, setIndex] = useState(0)
  const url = sortedUrls[index] ?? ''
  const isLast = index >= sortedUrls.length - 1
  const shimmer = <BuildShimmerContainer tone="grey" />

  const handleFailure = () => {
    ImageLoadFailureManager.recordFailure(url)
    if (!isLast) setIndex(index + 1)
  }
  return (
    <NetworkImage
      key={index}
      url={url}
      width={width}
      height={height}
      radius={borderRadius}
      placeholder={shimmer}
      errorView={isLast ? errorView : shimmer}
      onFailed={handleFailure}
    />
  )
}
