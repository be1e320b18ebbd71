import { type ReactNode, useEffect, useState } from 'react'
import { fileCache } from '../../../platform/files/FileCache'
import { BuildShimmerContainer } from './BuildShimmerContainer'
import { NetworkImage } from './NetworkImage'

interface Props {
  urls: readonly string[]
  fit?: 'cover' | 'contain' | 'fill'
  borderRadius?: number
  /** Until one is there. */
  placeholder?: ReactNode
  errorBuilder: (url: string, error: unknown) => ReactNode
  /** Told which of them shows. */
  onShown?: (url: string) => void
}

/** The first of several pictures that can be had. Fills the box it lies in. */
export function FailCheckCacheNetworkImage({ urls, ...picture }: Props) {
  const candidates = urls.filter((url) => /^https?:\/\//.test(url))
  return <FirstLoadableImage key={candidates.join(' ')} urls={candidates} {...picture} />
}

function FirstLoadableImage({
  urls,
  fit,
  borderRadius = 0,
  placeholder = <BuildShimmerContainer radius={borderRadius} />,
  errorBuilder,
  onShown,
}: Props) {
  const [candidates, setCandidates] = useState(urls)
  const [shown, setShown] = useState(urls.length > 1 ? undefined : (urls[0] ?? ''))
  const [error, setError] = useState<unknown>()

  useEffect(() => {
    if (urls.length < 2) return
    void Promise.all(candidates.map((url) => fileCache.preload(url))).then((isHere) =>
      setShown(candidates[isHere.indexOf(true)] ?? ''),
    )
  }, [candidates, urls])

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new listener is not news
  useEffect(() => {
    if (shown) onShown?.(shown)
  }, [shown])

  if (shown === undefined) return placeholder
  if (!shown) return errorBuilder('', new Error('Image can not be empty.'))
  return (
    <NetworkImage
      url={shown}
      fit={fit}
      radius={borderRadius}
      placeholder={placeholder}
      errorView={error !== undefined && errorBuilder(shown, error)}
      onFailed={(error) => {
        // It came, but is no picture.
        if (candidates.length > 1) setCandidates(candidates.filter((url) => url !== shown))
        else setError(error)
      }}
    />
  )
}
