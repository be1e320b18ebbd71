import type { ReactNode } from 'react'
import { scaledLength } from '../../look/scaledLength'
import styles from './BorderAvatar.module.css'

export type BorderType = 'MALE' | 'FEMALE'

interface Props {
  borderType: BorderType
  isBorderShown: boolean
  children: ReactNode
}

/** The frame of an avatar, in the colours of a gender where one is known. */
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
