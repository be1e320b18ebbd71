import type { ReactNode } from 'react'
import type { SvgName } from '../../pictures/SvgName'
import { svgUrl } from '../../pictures/svgUrl'
import { getShimmer } from './getShimmer'
import { NetworkImage } from './NetworkImage'

/** Image with a built-in illustration as its placeholder and fallback. */
export function placeholder(
  url: string,
  height: number,
  width: number,
  asset: SvgName = 'ic_default_user_avatar',
): ReactNode {
  const fallback = <img src={svgUrl(asset)} alt="" />
  return <NetworkImage url={url} width={width} height={height} placeholder={fallback} errorView={fallback} />
}

/** Like `placeholder`, but with a shimmer instead of an illustration. */
export function placeholderWithShimmer(
  url: string,
  { borderRadius = 0, imageHeight = 100, imageWith = 100 } = {},
): ReactNode {
  const shimmer = getShimmer(borderRadius, imageHeight, imageWith)
  return (
    <NetworkImage
      url={url}
      width={imageWith}
      height={imageHeight}
      radius={borderRadius}
      placeholder={shimmer}
      errorView={shimmer}
    />
  )
}
