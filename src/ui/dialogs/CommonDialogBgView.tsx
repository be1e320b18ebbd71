import type { ReactNode } from 'react'
import { GradientBorderContainer } from '../widgets/boxes/GradientBorderContainer'
import styles from './CommonDialogBgView.module.css'

/** Light reflection around the edge of glass cards. */
export const glassBorderGradient =
  'linear-gradient(to bottom right, #544fc2 4%, #e8e7ff 19%, #5d59c7 34%, #a9a6eb 59%, #645fca 72%, #6d68cf 93%)'

/** Glass card for dialogs with a longer text. */
export function CommonDialogBgView({ children }: { children: ReactNode }) {
  return (
    <GradientBorderContainer
      className={styles.card}
      strokeWidth={0.5}
      gradients={[glassBorderGradient]}
      borderRadius={10}
      isClipped
    >
      <section className={styles.glass}>{children}</section>
    </GradientBorderContainer>
  )
}
