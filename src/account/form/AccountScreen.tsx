import type { ReactNode } from 'react'
import { svgUrl } from '../../ui/pictures/svgUrl'
import { buildLoginBg } from '../../ui/widgets/buildLoginBg'
import styles from './AccountScreen.module.css'
import { TermsOfService } from './TermsOfService'

interface Props {
  /** There is little to do here: the logo comes to the middle. */
  isLogoCentered?: boolean
  children: ReactNode
}

/** What the screens before the sign-in share: the logo above, what to do at the thumb, the small print below. */
export function AccountScreen({ isLogoCentered = false, children }: Props) {
  return buildLoginBg(
    <div className={styles.screen}>
      <div className={`${styles.logo} ${isLogoCentered ? styles.roomy : ''}`}>
        <img src={svgUrl('icon_h')} alt="Zorvi" />
      </div>
      {children}
      <TermsOfService />
    </div>,
  )
}
