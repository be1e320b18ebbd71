/*
 * Shows who is signed in, followed by rows for the interface language, the headset and signing
 * out. The person's details come from the shared `MineInfoLogic`. The language and sign-out rows
 * only open another page or dialog, which does the actual work. The headset row has its own state
 * and disappears where no accessory can be chosen.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { BlueToothManager } from '../../calls/BlueToothManager'
import { locator } from '../../core/ServiceLocator'
import { languages } from '../../l10n/languages'
import { S } from '../../l10n/S'
import { canChooseAccessory } from '../../platform/bluetooth/chooseAccessory'
import { picture, pictureOrUrl } from '../../ui/pictures/picture'
import { PictureIcon } from '../../ui/widgets/PictureIcon'
import { mineLanguagePage, signOutDialog } from '../accountPages'
import { MineInfoLogic } from '../MineInfoLogic'
import styles from './AccountSheet.module.css'

export const AccountSheet = observer(function AccountSheet() {
  // Looked up once per mount; the sheet uses the registered instance and doesn't create its own.
  const [logic] = useState(() => locator.find(MineInfoLogic))
  // Read during render, where `observer` can track them. An empty `avatarUrl` leads to the default
  // picture below.
  const { username, email, avatarUrl } = logic.userInfoModel
  return (
    <div className={styles.sheet}>
      <header className={styles.person}>
        <img src={avatarUrl ? pictureOrUrl(avatarUrl) : picture('ic_default_user_avatar')} alt="" />
        <div>
          <h2>{username}</h2>
          <p>{email}</p>
        </div>
      </header>
      <ul className={styles.rows}>
        <li>
          <button type="button" onClick={() => mineLanguagePage.open()}>
            <PictureIcon name="mine_language_white" size={24} />
            <span>{S.current.interfaceLanguage}</span>
            <span className={styles.value}>{languages[S.language]}</span>
            <PictureIcon name="mine_right_black" size={16} />
          </button>
        </li>
        <AccessoryRow />
        <li>
          <button type="button" onClick={() => signOutDialog.open()}>
            <PictureIcon name="icon_signout_white" size={24} />
            <span>{S.current.signOut}</span>
          </button>
        </li>
      </ul>
    </div>
  )
})

/** The headset with a button, whose double click takes down what the user says. */
const AccessoryRow = observer(function AccessoryRow() {
  // Hooks must run in the same order on every render, so this stands before the early return. As a
  // result, the manager is put into the locator even where the row stays hidden.
  const [accessories] = useState(() => locator.put(BlueToothManager, () => new BlueToothManager()))
  // Returning null leaves out the whole list item, so the sheet shows no row that can't do
  // anything here.
  if (!canChooseAccessory()) return null
  return (
    <li>
      <button type="button" onClick={() => void accessories.pick()}>
        <PictureIcon name="icon_mic_on" size={24} />
        <span>{S.current.connectTheAiHeadsetAndChatWithZorviAtAnyTime}</span>
        <span className={styles.value}>
          {accessories.isConnected ? S.current.connected : S.current.notConnected}
        </span>
      </button>
    </li>
  )
})
