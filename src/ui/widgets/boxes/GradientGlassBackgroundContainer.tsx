/*
 * Stacks two siblings: the gradient background and a glass layer that holds the children. The blur
 * and the tint go to the glass alone, and the remaining props to the background.
 */
import type { ComponentProps, ReactNode } from 'react'
import { FrostedGlassEffect } from './FrostedGlassEffect'
import { GradientBackgroundContainer } from './GradientBackgroundContainer'
import styles from './GradientGlassBackgroundContainer.module.css'

interface Props extends ComponentProps<typeof GradientBackgroundContainer> {
  blur: number
  glassColor?: string
  children?: ReactNode
}

/** Content on frosted glass, with a gradient background behind it. */
export function GradientGlassBackgroundContainer({ blur, glassColor, children, ...background }: Props) {
  // Both layers get the same `borderRadius`, so that their corners match.
  return (
    <div className={styles.container}>
      <GradientBackgroundContainer {...background} />
      <div className={styles.glass}>
        <FrostedGlassEffect blur={blur} color={glassColor} borderRadius={background.borderRadius}>
          {children}
        </FrostedGlassEffect>
      </div>
    </div>
  )
}
