import { type ReactNode, useState } from 'react'
import { BuildShimmerContainer } from './BuildShimmerContainer'
import { ImageLoadFailureManager } from './ImageLoadFailureManager'
import { NetworkImage } from './NetworkImage'

interface Props {
  /** Addresses of the same picture, the best first. */
  urls: readonly string[]
  width: number
  height: number
  borderRadius?: number
  errorView: ReactNode
}

/** A picture that is known under several addresses: the next one is tried when one fails. */
export function CommonCachedNetworkImageWidget({ urls, ...picture }: Props) {
  const candidates = urls.filter(Boolean)
  return <ImageWithFallbacks key={candidates.join(' ')} urls={candidates} {...picture} />
}

function ImageWithFallbacks({ urls, errorView, width, height, borderRadius = 0 }: Props) {
  const [sorted] = useState(() => ImageLoadFailureManager.sortUrlsByPriority(urls))
  const [index, setIndex] = useState(0)
  const url = sorted[index] ?? ''
  const isLast = index >= sorted.length - 1
  const shimmer = <BuildShimmerContainer tone="grey" />

  const failed = () => {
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
      onFailed={failed}
    />
  )
}
