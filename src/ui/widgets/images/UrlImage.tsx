/*
 * Passes its props on to NetworkImage with fading switched on. Given only an error widget, it
 * shows that widget both while loading and after a failure.
 */
import type { ReactNode } from 'react'
import { NetworkImage } from './NetworkImage'

interface Props {
  url: string
  errorWidget?: ReactNode
  /** Defaults to `errorWidget`. */
  placeholderWidget?: ReactNode
  fit?: 'cover' | 'contain' | 'fill'
  width?: number
  height?: number
  radius?: number
}

/** Image that fades in over its placeholder. */
export function UrlImage({ errorWidget, placeholderWidget = errorWidget, ...imageProps }: Props) {
  return <NetworkImage {...imageProps} placeholder={placeholderWidget} errorView={errorWidget} fadesIn />
}
