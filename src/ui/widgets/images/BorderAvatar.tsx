import type { ReactNode } from 'react'
import { scaledLength } from '../../look/scaledLength'
import styles from './BorderAvatar.module.css'

export type BorderType = 'MALE' | 'FEMALE'

interface Props {
  borderType: BorderType
  isBorderShown: boolean
  children: ReactNode
}

/** Frame of an avatar, with an optional border in the colors of the gender. */
export function BorderAvatar({ borderType, isBorderShown, children }: Props) {
  return (
    <div
      className={`${styles.frame} ${isBorderShown ? styles[borderType] : ''}`}
      style={{ padding: scaledLength(isBorderShown ? 2 : 0) }}
    >
      <div className={styles.avatar}>{children}</div>
    </div>
  )
}
