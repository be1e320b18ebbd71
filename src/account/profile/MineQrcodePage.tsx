import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { eventBus } from '../../core/EventBus'
import { HideQRGuideEvent } from '../../core/events/HideQRGuideEvent'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { S } from '../../l10n/S'
import { ownCardLink } from '../../model/link/ownCardLink'
import { shareOr } from '../../platform/share/shareOr'
import { qrCodeScanPage } from '../../routes/pages'
import { copyLink } from '../../ui/feedback/copyLink'
import { picture } from '../../ui/pictures/picture'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { NetworkImage } from '../../ui/widgets/images/NetworkImage'
import { QrCode } from '../../ui/widgets/images/QrCode'
import { RoundAction } from '../../ui/widgets/RoundAction'
import styles from './MineQrcodePage.module.css'

/** The user's own card, with a code that makes whoever scans it a contact. */
export const MineQrcodePage = observer(function MineQrcodePage() {
  const [{ username, avatarUrl = '' }] = useState(() => locator.find(StorageService).getUserInfoData())
  const [link] = useState(ownCardLink)
  useEffect(() => eventBus.fire(new HideQRGuideEvent()), [])

  const nobody = <img src={picture('icon_unregistered_user')} alt="" />
  return (
    <div className={styles.page} style={{ backgroundImage: `url("${picture('mine_bg')}")` }}>
      <ComAppBar />
      <div className={styles.card}>
        <div className={styles.avatar}>
          <NetworkImage url={avatarUrl} width={76} height={76} radius={38} errorView={nobody} />
        </div>
        <h1>{username}</h1>
        <div className={styles.code} role="img" aria-label={S.current.myQrCode}>
          <QrCode text={link} errorCorrection="high" version={8} isDotted />
          <img src={picture('ic_group_zovri_avatar_rounded')} alt="" />
        </div>
        <p>{S.current.connectAndHaveFunWithFriendsOnZorvi}</p>
      </div>
      <footer className={styles.actions}>
        <RoundAction icon="mine_code_scan" label={S.current.scan} onTap={scan} />
        <RoundAction icon="mine_code_link" label={S.current.copyLink} onTap={() => void copyLink(link)} />
        <RoundAction
          icon="ic_chart_top_share"
          label={S.current.shareLink}
          onTap={() => void shareLink(link)}
        />
      </footer>
    </div>
  )
})

/** The card and the scanner lead to each other; neither opens twice. */
function scan(): void {
  if (navigator.stack.at(-2)?.name === qrCodeScanPage.name) navigator.pop()
  else void qrCodeScanPage.open({ isFromContacts: false })
}

const shareLink = (text: string): Promise<void> =>
  shareOr({ text }, () => copyLink(text, S.current.linkCopied))
