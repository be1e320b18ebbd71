/*
 * Presents a group's invitation once its settings are there, loading them if the opener didn't
 * have them yet. The code from the settings drives everything: the QR code encodes an invitation
 * URL built from it, tapping the letters copies it, and the button at the bottom shares a link. A
 * group whose settings hold no code gets a message instead, and its button is disabled.
 */
import { observer } from 'mobx-react-lite'
import { showCopiedSuccessToast } from '../../core/feedback/toastUtil'
import { copyAndShareGroupLink, groupInvitationUrl } from '../../im/copyAndShareGroupLink'
import { S } from '../../l10n/S'
import { clipboard } from '../../platform/clipboard/clipboard'
import { svgUrl } from '../../ui/pictures/svgUrl'
import { AsyncContent } from '../../ui/widgets/AsyncContent'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { CustomButton } from '../../ui/widgets/CustomButton'
import { QrCode } from '../../ui/widgets/images/QrCode'
import type { GroupChatSetLogic } from '../settings/GroupChatSetLogic'
import styles from './ShareGroupPage.module.css'

/** The group's invitation as a QR code, a code to copy and a link to share. */
export const ShareGroupPage = observer(function ShareGroupPage({ logic }: { logic: GroupChatSetLogic }) {
  const { settings, name } = logic.group
  const code = settings?.share_code ?? ''
  // Tells "not loaded yet" from "loaded without a code", since `code` is '' in both cases. With
  // undefined settings this is false and AsyncContent handles loading; with loaded settings and an
  // empty `share_code` it is true.
  const hasNoCode = settings !== undefined && !code
  // The settings page has requested them before, but perhaps while offline.
  const load = async () => settings ?? logic.loadGroupInfo()
  // Confirms the copy only after the clipboard has accepted the text.
  const copyCode = async () => {
    if (await clipboard.write(code)) showCopiedSuccessToast(S.current.copied)
  }
  // While the settings are loading, the share button already looks primary but has no handler,
  // because there is no code to share. This avoids a change of style once the code arrives.
  return (
    <div className={styles.page}>
      <ComAppBar />
      <div className={styles.card}>
        <img className={styles.welcome} src={svgUrl('ic_welcome')} alt="" />
        <h1>
          <img src={svgUrl('ic_mask_group')} alt="" />
          <span>{name}</span>
        </h1>
        <div className={styles.invitation} style={{ backgroundImage: `url(${svgUrl('ic_code_bg')})` }}>
          <AsyncContent isLoaded={settings !== undefined} load={load}>
            {hasNoCode ? (
              <p>{S.current.noInvitations}</p>
            ) : (
              <>
                <div className={styles.code}>{code && <QrCode text={groupInvitationUrl(code)} />}</div>
                <button
                  type="button"
                  className={styles.letters}
                  style={{ backgroundImage: `url(${svgUrl('ic_codebg')})` }}
                  onClick={() => void copyCode()}
                >
                  {code}
                </button>
                <div className={styles.ways}>
                  <p>{S.current.scanQrCodeToJoinTheGroup}</p>
                  <p>{S.current.useInvitationCodeToJoinThisGroup}</p>
                </div>
              </>
            )}
          </AsyncContent>
        </div>
      </div>
      <CustomButton
        type={hasNoCode ? 'disabled' : 'primary'}
        className={styles.share}
        onPressed={code ? () => void copyAndShareGroupLink(code) : undefined}
      >
        {S.current.shareLink}
      </CustomButton>
    </div>
  )
})
