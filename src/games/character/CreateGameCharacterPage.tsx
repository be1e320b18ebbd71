/*
 * Shows the user's current game photo, lets them pick or take another one, and saves it. The page
 * creates one controller and observes it, so loading, choosing and ticking the checkbox all act on
 * that controller and cause a new render. On mount it requests the profile and opens the photo
 * picker if there is still no photo. Tapping the photo opens the same picker, whose result goes to
 * `setAvatar`. The done button then runs the controller's upload and closes the page only if that
 * succeeds.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { showSuccessToast } from '../../core/feedback/toastUtil'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { isLocalFile, localFiles } from '../../platform/files/localFiles'
import { multiPhotoPickerPage } from '../../ui/pages'
import { svgUrl } from '../../ui/pictures/svgUrl'
import { CustomButton } from '../../ui/widgets/CustomButton'
import { NetworkImage } from '../../ui/widgets/images/NetworkImage'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { selfieCameraPage } from '../pages'
import styles from './CreateGameCharacterPage.module.css'
import { GameCharacterController } from './GameCharacterController'

/** Lets users upload the photo with which they appear in games. */
export const CreateGameCharacterPage = observer(function CreateGameCharacterPage() {
  // The initializer function makes React build the controller once per mounted page instead of on
  // every render, so a chosen photo survives renders.
  const [character] = useState(() => new GameCharacterController())
  useEffect(() => {
    const page = navigator.top
    // The request also resolves after an error answer, which leaves `avatar` empty, so the picker
    // opens in that case too. Comparing with the page that was on top at the start keeps the
    // picker from opening over another page, or after the user has left.
    void character.requestGetUserProfile().then(() => {
      if (!character.avatar && navigator.top === page) choosePhoto(character)
    })
  }, [character])

  const save = async () => {
    // Remembered before the upload, because another page may be on top by the time it ends.
    // `remove` then closes this page and not whichever one is on top.
    const page = navigator.top!
    if (!(await character.handleDone())) return
    navigator.remove(page)
    showSuccessToast(S.current.savedSuccessfully)
  }
  return (
    <div className={styles.page} style={{ backgroundImage: `url(${svgUrl('games_character_bg')})` }}>
      <TapHigh className={styles.back} onTap={() => navigator.pop()} aria-label={S.current.back}>
        <SvgIcon name="icon_back" size={28} color="#fff" />
      </TapHigh>
      <div className={styles.content}>
        <PageTitleWidget />
        <AvatarRenderingWidget avatar={character.avatar} onTap={() => choosePhoto(character)} />
        {character.canSetAsMyAvatar && (
          <TapHigh
            className={styles.mine}
            role="checkbox"
            aria-checked={character.isSetAsMyAvatar}
            onTap={() => character.toggleMyAvatar()}
          >
            <SvgIcon name={character.isSetAsMyAvatar ? 'common_checked' : 'common_check'} size={20} />
            {S.current.setAsMyAvatar}
          </TapHigh>
        )}
      </div>
      <footer className={styles.footer}>
        <CustomButton
          type={character.isChanged ? 'primary' : 'disabled'}
          className={styles.done}
          onPressed={() => void save()}
        >
          {S.current.done}
        </CustomButton>
      </footer>
    </div>
  )
})

function choosePhoto(character: GameCharacterController): void {
  // An empty selection destructures to undefined, and the camera may also come back without a
  // path. Both leave the current photo as it is.
  const setPhoto = (path: string | undefined) => {
    if (path) character.setAvatar(path)
  }
  void multiPhotoPickerPage.open({
    maxCount: 1,
    initialImages: character.avatar ? [character.avatar] : [],
    onSelected: ([path]) => setPhoto(path),
    openCustomCamera: () => selfieCameraPage.open(),
    onCustomCameraResult: setPhoto,
  })
}

const PageTitleWidget = observer(function PageTitleWidget() {
  return (
    <header className={styles.title}>
      <h1>
        <img src={svgUrl('game_upload_title')} alt="" />
        {S.current.inTheGame}
      </h1>
      <p>{S.current.customizeTheGamesStoryVideoWithYourOwnImagesAndMaintainFullCreativeControl}</p>
    </header>
  )
})

function AvatarRenderingWidget({ avatar, onTap }: { avatar: string; onTap: () => void }) {
  const placeholder = <img className={styles.placeholder} src={svgUrl('game_role_placeholder')} alt="" />
  // Called for remote avatars too, because hooks must run in the same order on every render. The
  // hook itself ignores paths that are not local.
  const localUrl = useLocalFileUrl(avatar)
  return (
    <TapHigh className={styles.avatar} onTap={onTap} aria-label={S.current.uploadImage}>
      {isLocalFile(avatar) ? (
        localUrl && <img className={styles.placeholder} src={localUrl} alt="" />
      ) : (
        <NetworkImage key={avatar} url={avatar} placeholder={placeholder} errorView={placeholder} />
      )}
      <span className={styles.choose}>
        <SvgIcon name="game_role_choose_pic" size={32} />
      </span>
    </TapHigh>
  )
}

/** Undefined while the file is loading, or if it can no longer be read. */
function useLocalFileUrl(path: string): string | undefined {
  // The URL is kept together with the path it belongs to. When `path` changes from A to B, the
  // next render finds A here and returns undefined, so the old photo is not shown as the new one.
  const [loaded, setLoaded] = useState<{ path: string; url: string }>()
  useEffect(() => {
    if (!isLocalFile(path)) return
    localFiles.url(path).then(
      (url) => setLoaded({ path, url }),
      () => {},
    )
  }, [path])
  return loaded?.path === path ? loaded.url : undefined
}
