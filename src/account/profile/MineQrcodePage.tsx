/*
 * Shows the user's name and avatar above a QR code, with buttons to scan, copy and share. The user
 * data and the contact link are read once when the page mounts. The same link string then feeds
 * the QR code, the copy button and the share button, so all three agree. Sharing falls back to
 * copying.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { eventBus } from '../../core/EventBus'
import { HideQRGuideEvent } from '../../core/events/HideQRGuideEvent'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { S } from '../../l10n/S'
import { ownContactLink } from '../../model/link/ownContactLink'
import { shareOrFallback } from '../../platform/share/shareOrFallback'
import { qrCodeScanPage } from '../../routes/pages'
import { copyLink } from '../../ui/feedback/copyLink'
import { svgUrl } from '../../ui/pictures/svgUrl'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { NetworkImage } from '../../ui/widgets/images/NetworkImage'
import { QrCode } from '../../ui/widgets/images/QrCode'
import { RoundIconButton } from '../../ui/widgets/RoundIconButton'
import styles from './MineQrcodePage.module.css'

/** The user's profile card, with a QR code that adds them as a contact. */
export const MineQrcodePage = observer(function MineQrcodePage() {
  // The initializer runs on the first render only, so a name or avatar stored later doesn't show
  // until the page is mounted again. The default covers an `avatarUrl` that is undefined.
  const [{ username, avatarUrl = '' }] = useState(() => locator.find(StorageService).getUserInfoData())
  // The function itself is passed, not its result: React calls it once and keeps the link for the
  // life of the page.
  const [link] = useState(ownContactLink)
  // The empty dependency list fires the event once per mount, after the first render.
  useEffect(() => eventBus.fire(new HideQRGuideEvent()), [])

  // Handed to `NetworkImage` as its error view. The empty `alt` marks it as decoration, as the
  // name is shown as text below.
  const defaultAvatar = <img src={svgUrl('icon_unregistered_user')} alt="" />
  return (
    <div className={styles.page} style={{ backgroundImage: `url("${svgUrl('mine_bg')}")` }}>
      <ComAppBar />
      <div className={styles.card}>
        <div className={styles.avatar}>
          <NetworkImage url={avatarUrl} width={76} height={76} radius={38} errorView={defaultAvatar} />
        </div>
        <h1>{username}</h1>
        <div className={styles.code} role="img" aria-label={S.current.myQrCode}>
          <QrCode text={link} errorCorrection="high" version={8} isDotted />
          <img src={svgUrl('ic_group_zovri_avatar_rounded')} alt="" />
        </div>
        <p>{S.current.connectAndHaveFunWithFriendsOnZorvi}</p>
      </div>
      <footer className={styles.actions}>
        <RoundIconButton icon="mine_code_scan" label={S.current.scan} onTap={openScanner} />
        <RoundIconButton icon="mine_code_link" label={S.current.copyLink} onTap={() => void copyLink(link)} />
        <RoundIconButton
          icon="ic_chart_top_share"
          label={S.current.shareLink}
          onTap={() => void shareLink(link)}
        />
      </footer>
    </div>
  )
})

/** This page and the scanner link to each other, so the scanner may already be open below. */
function openScanner(): void {
  // `at(-2)` is the entry directly below the top one. With the scanner below this page, popping
  // returns to it instead of stacking a second scanner. With fewer than two entries the result is
  // undefined, the comparison is false, and a new scanner opens.
  const isScannerBelow = navigator.stack.at(-2)?.name === qrCodeScanPage.name
  if (isScannerBelow) navigator.pop()
  else void qrCodeScanPage.open({ isFromContacts: false })
}

/**
 * The second argument is the fallback, which copies the link and passes its own message for that
 * case.
 */
const shareLink = (text: string): Promise<void> =>
  shareOrFallback({ text }, () => copyLink(text, S.current.linkCopied))
