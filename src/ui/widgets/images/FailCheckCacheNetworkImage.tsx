import { type ReactNode, useEffect, useState } from 'react'
import { fileCache } from '../../../platform/files/FileCache'
import { BuildShimmerContainer } from './BuildShimmerContainer'
import { NetworkImage } from './NetworkImage'

interface Props {
  urls: readonly string[]
  fit?: 'cover' | 'contain' | 'fill'
  borderRadius?: number
  /** Shown until one of the images is loaded. */
  placeholder?: ReactNode
  errorBuilder: (url: string, error: unknown) => ReactNode
  /** Called with the URL of the image that is shown. */
  onShown?: (url: string) => void
}

/** Shows the first of several images that can be loaded. Fills its parent. */
export function FailCheckCacheNetworkImage({ urls, ...imageProps }: Props) {
  const candidates = urls.filter((url) => /^https?:\/\//.test(url))
  return <FirstLoadableImage key={candidates.join(' ')} urls={candidates} {...imageProps} />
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
  /** Undefined until it's known which images can be loaded, and empty if none can. */
  const [shownUrl, setShownUrl] = useState(urls.length > 1 ? undefined : (urls[0] ?? ''))
  const [error, setError] = useState<unknown>()

  useEffect(() => {
    if (urls.length < 2) return
    void Promise.all(candidates.map((url) => fileCache.preload(url))).then((areLoaded) =>
      setShownUrl(candidates[areLoaded.indexOf(true)] ?? ''),
    )
  }, [candidates, urls])

  // biome-ignore lint/correctness/useExhaustiveDependencies: only call it for a new image, not for a new callback
  useEffect(() => {
    if (shownUrl) onShown?.(shownUrl)
  }, [shownUrl])

  if (shownUrl === undefined) return placeholder
  if (!shownUrl) return errorBuilder('', new Error('Image can not be empty.'))
  return (
    <NetworkImage
      url={shownUrl}
      fit={fit}
      radius={borderRadius}
      placeholder={placeholder}
      errorView={error !== undefined && errorBuilder(shownUrl, error)}
      onFailed={(error) => {
        // A preloaded file may still not be a valid image. Try the others.
        if (candidates.length > 1) setCandidates(candidates.filter((url) => url !== shownUrl))
        else setError(error)
      }}
    />
  )
}
