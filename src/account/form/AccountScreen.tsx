import type { ReactNode } from 'react'
import { picture } from '../../ui/pictures/picture'
import { buildLoginBg } from '../../ui/widgets/buildLoginBg'
import styles from './AccountScreen.module.css'
import { TermsOfService } from './TermsOfService'

interface Props {
  /** There is little to do here: the logo comes to the middle. */
  isRoomy?: boolean
  children: ReactNode
}

/** What the screens before the sign-in share: the logo above, what to do at the thumb, the small print below. */
export function AccountScreen({ isRoomy = false, children }: Props) {
  return buildLoginBg(
    <div className={styles.screen}>
      <div className={`${styles.logo} ${isRoomy ? styles.roomy : ''}`}>
        <img src={picture('icon_h')} alt="Zorvi" />
      </div>
      {children}
      <TermsOfService />
    </div>,
  )
}
