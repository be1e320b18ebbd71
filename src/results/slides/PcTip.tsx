import { observer } from 'mobx-react-lite'
import { type CSSProperties, type ReactNode, useEffect, useState } from 'react'
import { S } from '../../l10n/S'
import { copyLink } from '../../ui/feedback/copyLink'
import { AfterLayout } from '../../ui/widgets/AfterLayout'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import styles from './PcTip.module.css'

/** URL of the app for desktop computers. The build can override it. */
const siteUrl: string = import.meta.env.VITE_SITE || location.origin
const autoHideDelay = 5000

/** Shows a tip above the page for a few seconds, which says that there are more features on desktop computers. */
export const PcTip = observer(function PcTip({ children }: { children: ReactNode }) {
  const [height, setHeight] = useState<number>()
  const [isOpen, setOpen] = useState(false)
  const isMeasured = height !== undefined

  useEffect(() => {
    if (!isMeasured) return
    setOpen(true)
    const timer = setTimeout(() => setOpen(false), autoHideDelay)
    return () => clearTimeout(timer)
  }, [isMeasured])

  return (
    <div
      className={`${styles.column} ${isOpen ? styles.open : ''}`}
      style={{ '--tip': `${height ?? 48}px` } as CSSProperties}
    >
      <AfterLayout onLayout={(rect) => setHeight(rect.height)}>
        <div className={styles.tip} inert={!isOpen}>
          <p>
            <TipText />
          </p>
          <TapHigh className={styles.close} onTap={() => setOpen(false)} aria-label={S.current.close}>
            <SvgIcon name="ic_chat_ppt_pc_tip_close" size={20} />
          </TapHigh>
        </div>
      </AfterLayout>
      <div className={styles.content}>{children}</div>
    </div>
  )
})

/** The URL and the text after the tilde are buttons. Both copy the URL. */
const TipText = observer(function TipText() {
  const text = S.current.pleaseVisitVididuridiOnYourPcToExperienceMoreFeaturesCopyAddress
  const [before, rest = ''] = text.split('{site}')
  const labelStart = rest.indexOf('~') + 2
  const copy = () => void copyLink(siteUrl, S.current.linkCopied)
  return (
    <>
      {before}
      <button type="button" onClick={copy}>
        {siteUrl}
      </button>
      {rest.slice(0, labelStart)}
      <button type="button" onClick={copy}>
        {rest.slice(labelStart)}
      </button>
    </>
  )
})
