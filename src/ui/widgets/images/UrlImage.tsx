import type { ReactNode } from 'react'
import { NetworkImage } from './NetworkImage'

interface Props {
  url: string
  errorWidget?: ReactNode
  /** Absent, the error view stands here too. */
  placeholderWidget?: ReactNode
  fit?: 'cover' | 'contain' | 'fill'
  width?: number
  height?: number
  radius?: number
}

/** One picture, drawn or painted, that fades in over its placeholder. */
export function UrlImage({ errorWidget, placeholderWidget = errorWidget, ...picture }: Props) {
  return <NetworkImage {...picture} placeholder={placeholderWidget} errorView={errorWidget} fadesIn />
}
