import type { ReactNode } from 'react'
import { svgUrl } from '../pictures/svgUrl'
import styles from './buildLoginBg.module.css'

/** Puts a sign-in page on its dark background. */
export function buildLoginBg(page: ReactNode): ReactNode {
  return (
    <div className={styles.background}>
      <img className={styles.image} src={svgUrl('bg_login')} alt="" />
      <div className={styles.page}>{page}</div>
    </div>
  )
}
