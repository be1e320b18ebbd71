/*
 * Shows a game's cover, name and introduction in a bottom sheet, with ways to invite others below
 * and, on the settings page type, two mute switches above them. The switches read and write the
 * shared audio mixer directly. Every way of sharing a link runs through one function, which gets
 * the share code, builds the link, passes it to a sender and then decides whether the sheet
 * closes. Restarting and uploading an image don't need a link, so they pop the sheet first and go
 * on from there.
 */
import { observer } from 'mobx-react-lite'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { Global } from '../../core/environment/Global'
import { showCopiedSuccessToast, showFailToast } from '../../core/feedback/toastUtil'
import { formatShort } from '../../core/format/formatShort'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { clipboard } from '../../platform/clipboard/clipboard'
import { browserShare } from '../../platform/share/browserShare'
import { vibration } from '../../platform/vibration/vibration'
import { openGameAvatarPage } from '../../routes/openGameAvatarPage'
import { BottomSheet } from '../../ui/dialogs/BottomSheet'
import type { SvgName } from '../../ui/pictures/SvgName'
import { NetworkImage } from '../../ui/widgets/images/NetworkImage'
import {
  defaultThirdShareOptions,
  ShareActionListWidget,
  ShareOptionData,
} from '../../ui/widgets/ShareActionListWidget'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { Switch } from '../../ui/widgets/Switch'
import { gameAudioMixer } from '../GameAudioMixer'
import { type GameSettingsSheetProps, gameSettingsSheet } from '../pages'
import styles from './GameSettingsBottomSheet.module.css'

export const GameSettingsBottomSheet = observer(function GameSettingsBottomSheet(
  game: GameSettingsSheetProps,
) {
  // Global mute disables the music switch, which still shows its own value, so that setting is
  // visible again unchanged once global mute is off.
  const { isGlobalMuted, isMusicMuted } = gameAudioMixer
  return (
    <BottomSheet closesOnFlick>
      <div className={styles.sheet}>
        <section className={styles.game}>
          <div className={styles.cover}>
            <NetworkImage url={game.gameSettingIcon} placeholder={null} />
          </div>
          <div>
            <h2>{game.gameName}</h2>
            <p>{game.gameIntroduction}</p>
            {game.gameNum > 0 && (
              <small>
                <SvgIcon name="game_colored" size={16} />
                {formatShort(game.gameNum)} {S.current.interactions}
              </small>
            )}
          </div>
        </section>
        {game.pageType === 'settings' && (
          <>
            <h3>{S.current.settings}</h3>
            <div className={styles.switches}>
              <SettingSwitch
                icon="volume_white"
                title={S.current.globalMute}
                text={S.current.tuneOffBackgroundMusicAndAutoVoice}
                isOn={isGlobalMuted}
                onToggle={() => gameAudioMixer.setGlobalMute(!isGlobalMuted)}
              />
              <SettingSwitch
                icon="music_white"
                title={S.current.bgmMute}
                text={S.current.turnOffBackgroundMusic}
                isOn={isMusicMuted}
                onToggle={() => gameAudioMixer.setBgMMute(!isMusicMuted)}
                isDisabled={isGlobalMuted}
              />
            </div>
          </>
        )}
        <h3>{S.current.inviteToFriends}</h3>
        <InviteActions game={game} />
      </div>
    </BottomSheet>
  )
})

interface SettingSwitchProps {
  icon: SvgName
  title: string
  text: string
  isOn: boolean
  /**
   * Gets no new value: the caller flips the one it has rendered.
   */
  onToggle: () => void
  isDisabled?: boolean
}

/**
 * The rest, isOn, onToggle and isDisabled, goes to Switch under the same names, so a prop added to
 * the interface ends up there unless it is taken out here.
 */
const SettingSwitch = ({ icon, title, text, ...state }: SettingSwitchProps) => (
  <Switch className={styles.setting} {...state}>
    <SvgIcon name={icon} size={20} />
    <span>
      <b>{title}</b>
      <small>{text}</small>
    </span>
  </Switch>
)

function InviteActions({ game }: { game: GameSettingsSheetProps }) {
  const { gameId, pageType, getShareCode, fetchShareCode, onShared, onRestart } = game
  /** Passes the game's link to `send`. Closes the sheet once the link was shared. */
  const share = async (send: (link: string) => boolean | Promise<boolean>) => {
    vibration.vibrate(40)
    // Read at the tap and not while rendering, because an earlier tap may have fetched the code
    // since.
    const knownCode = getShareCode()
    // Remembered before the wait below, so that a sheet closed in the meantime can be told from
    // one still on top.
    const sheet = navigator.top
    // A known code skips the await, so `send` still runs directly within the tap. An empty code
    // counts as unknown and is fetched.
    const code = knownCode || (await fetchShareCode())
    // The user may have closed the sheet in the meantime.
    if (!code || navigator.top !== sheet) return
    // Browsers only allow sharing right after a tap, and creating the next game may take too long. The sheet then stays
    // open: the code is known now, so another tap works.
    const isSent = await send(`${Global.globalBaseUrl}/game/${encodeURIComponent(code)}`)
    // On a first tap without a code, a failed send ends here and the sheet stays. On the next tap
    // knownCode is set, so the sheet closes and onShared runs whatever `send` returns.
    if (!isSent && !knownCode) return
    // Closes this sheet by its page instead of popping the top, which may have changed while
    // `send` was pending.
    gameSettingsSheet.close()
    onShared()
  }
  // Fits `share` as a sender: the returned boolean tells it whether the link got out, and the
  // toast tells the user.
  const copy = async (url: string) => {
    const isCopied = await clipboard.write(url)
    if (isCopied) showCopiedSuccessToast(S.current.linkCopied)
    else showFailToast(S.current.shareFailed)
    return isCopied
  }
  // Without a registered analytics manager the event is dropped and the action goes on.
  const trackEvent = (event: AnalyticEvent) =>
    locator.maybeFind(AnalyticsManager)?.event(event, { game_id: gameId })
  // The sheet has to go before onRestart runs, or pop could take away a page that onRestart opens.
  const restart = () => {
    trackEvent(AnalyticEvent.gameFromGaming)
    navigator.pop()
    onRestart()
  }
  const shareMore = () => {
    trackEvent(AnalyticEvent.gameInviteLink)
    // A function, because the link only exists once `share` has the code. If the browser can't
    // share this data, the link is copied instead.
    const createShareData = (url: string) => ({ title: S.current.shareLink, url })
    void share((url) =>
      browserShare.canShare(createShareData(url))
        ? browserShare.openShareSheet(createShareData(url))
        : copy(url),
    )
  }
  const uploadImage = () => {
    vibration.vibrate(40)
    navigator.pop()
    openGameAvatarPage(AnalyticEvent.avatarSharePageClick)
  }
  // The list's onTap acts only on entries that name an app; the options above it bring handlers of
  // their own.
  return (
    <div className={styles.invitation} data-page={pageType}>
      <ShareActionListWidget
        apps={defaultThirdShareOptions}
        options={[
          { icon: 'restart', label: S.current.restart, onTap: restart },
          { icon: 'share_more', label: S.current.shareMore, onTap: shareMore },
          { icon: 'share_upload_image', label: S.current.uploadImage, onTap: uploadImage },
          ShareOptionData.copyLink(() => void share(copy)),
        ]}
        onTap={({ app }) =>
          app && void share((url) => browserShare.shareToApp(app, { text: S.current.shareLink, url }))
        }
      />
    </div>
  )
}
