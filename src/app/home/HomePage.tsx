/*
 * Shows a static welcome screen: an app bar whose leading button opens the account sheet, and
 * below it a picture with the greeting. The greeting is a single localized text, split here into
 * heading and body.
 */
import { observer } from 'mobx-react-lite'
import { openAccountSheet } from '../../account/openAccountSheet'
import { S } from '../../l10n/S'
import { picture } from '../../ui/pictures/picture'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { PictureIcon } from '../../ui/widgets/PictureIcon'
import styles from './HomePage.module.css'

/** The assistant's greeting, and the way to the account. */
export const HomePage = observer(function HomePage() {
  // The first line becomes the heading, so translations must keep the line break after it.
  // "A\nB\nC" gives the title "A" and the text "B\nC". Without a break, the paragraph stays empty.
  const [title, ...text] =
    S.current.welcomeToZorviGroupChatICanJoinAnytimeToChatCreateMediaOrHelpMakeResearchAndSlidesLetsStartNow.split(
      '\n',
    )
  const settings = (
    <button
      type="button"
      className={styles.settings}
      aria-label={S.current.profile}
      onClick={openAccountSheet}
    >
      <PictureIcon name="home_new_set_icon" size={24} />
    </button>
  )
  return (
    <div className={styles.page}>
      <ComAppBar title="Zorvi" showLeading={false} leading={settings} />
      <main className={styles.greeting}>
        <img src={picture('ic_group_zovri_avatar_rounded')} alt="" />
        <h2>{title}</h2>
        <p>{text.join('\n')}</p>
      </main>
    </div>
  )
})
