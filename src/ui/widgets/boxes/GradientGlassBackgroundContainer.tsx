import type { ComponentProps, ReactNode } from 'react'
import { FrostedGlassEffect } from './FrostedGlassEffect'
import { GradientBackgroundContainer } from './GradientBackgroundContainer'
import styles from './GradientGlassBackgroundContainer.module.css'

interface Props extends ComponentProps<typeof GradientBackgroundContainer> {
  blur: number
  glassColor?: string
  children?: ReactNode
}

/** Glowing spots behind a sheet of frosted glass, and the content on the glass. */
export function GradientGlassBackgroundContainer({ blur, glassColor, children, ...ground }: Props) {
  return (
    <div className={styles.container}>
      <GradientBackgroundContainer {...ground} />
      <div className={styles.glass}>
        <FrostedGlassEffect blur={blur} color={glassColor} borderRadius={ground.borderRadius}>
          {children}
        </FrostedGlassEffect>
      </div>
    </div>
  )
}
