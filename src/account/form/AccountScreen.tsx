import type { ReactNode } from 'react'
import { svgUrl } from '../../ui/pictures/svgUrl'
import { buildLoginBg } from '../../ui/widgets/buildLoginBg'
import styles from './AccountScreen.module.css'
import { TermsOfService } from './TermsOfService'

interface Props {
  /** For pages with little content. */
  isLogoCentered?: boolean
  children: ReactNode
}

/** Layout of the pages before sign-in: the logo at the top, the controls within reach of the thumb, the terms below. */
export function AccountScreen({ isLogoCentered = false, children }: Props) {
  return buildLoginBg(
    <div className={styles.screen}>
      <div className={`${styles.logo} ${isLogoCentered ? styles.centered : ''}`}>
        <img src={svgUrl('icon_h')} alt="Zorvi" />
      </div>
      {children}
      <TermsOfService />
    </div>,
  )
}
