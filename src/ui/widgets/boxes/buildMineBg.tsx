/*
 * Wraps a page in a gradient and glass background with a single radial glow.
 */
import type { ReactNode } from 'react'
import type { GradientConfig } from './GradientConfig'
import { GradientGlassBackgroundContainer } from './GradientGlassBackgroundContainer'

/**
 * The first three colors share the center, so the visible fade runs from the third to the
 * transparent fourth. The circle's center is at 50, 324.
 */
const violetGlow: GradientConfig = {
  type: 'radial',
  colors: ['#d165e3', '#b65cc5e6', '#ff3bdf40', '#63416800'],
  stops: [0, 0, 0, 1],
  rect: { left: -200, top: -102, right: 300, bottom: 750 },
}

/** Puts the page of a voice call on its violet background. */
export function buildMineBg(page: ReactNode): ReactNode {
  return (
    <GradientGlassBackgroundContainer backgroundColor="#1a031e" gradients={[violetGlow]} blur={0}>
      {page}
    </GradientGlassBackgroundContainer>
  )
}
