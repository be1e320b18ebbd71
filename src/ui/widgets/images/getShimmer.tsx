/*
 * Builds a shimmer from positional numbers, with the height before the width.
 */
import type { ReactNode } from 'react'
import { BuildShimmerContainer } from './BuildShimmerContainer'

export const getShimmer = (borderRadius: number, height: number, width: number): ReactNode => (
  <BuildShimmerContainer radius={borderRadius} height={height} width={width} />
)
