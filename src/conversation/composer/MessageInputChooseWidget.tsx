/*
 * Shows the attachment options that fit the type of group, and reports the chosen one through
 * `onChoose` without closing itself. The options are built anew on each render, so their titles
 * follow the current language strings. While mounted, the menu also manages the focus for keyboard
 * users.
 */
import { observer } from 'mobx-react-lite'
import { useLayoutEffect, useRef } from 'react'
import { S } from '../../l10n/S'
import type { GroupChatTypeEnum } from '../../model/message/GroupChatTypeEnum'
import type { MessageInputChooseType } from '../../ui/media/MessageInputChooseType'
import type { SvgName } from '../../ui/pictures/SvgName'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import styles from './MessageInputChooseWidget.module.css'

interface Props {
  groupType: GroupChatTypeEnum
  onChoose: (type: MessageInputChooseType) => void
}

/** The attachment menu. */
export const MessageInputChooseWidget = observer(function MessageInputChooseWidget({
  groupType,
  onChoose,
}: Props) {
  const list = useRef<HTMLUListElement>(null)
  // When opened by keyboard, the menu takes the focus and returns it in the end. Tabbing there isn't possible: the text
  // field comes first, and focusing it closes the menu.
  useLayoutEffect(() => {
    const menu = list.current!
    // Usually null after a tap on the button, and then the focus is left alone.
    const opener = document.querySelector<HTMLElement>(':focus-visible')
    if (opener) menu.querySelector('button')!.focus()
    // A layout effect's cleanup runs before React removes the list from the page, so the focused
    // button can still be found in it. If the focus has already moved elsewhere, for example to
    // the text field, it stays there.
    return () => {
      if (menu.contains(document.activeElement)) opener?.focus()
    }
  }, [])
  return (
    <ul ref={list} className={styles.grid}>
      {itemsFor(groupType).map(([type, icon, title]) => (
        <li key={type}>
          <button type="button" onClick={() => onChoose(type)}>
            <SvgIcon name={icon} size={48} />
            {title}
          </button>
        </li>
      ))}
    </ul>
  )
})

type Item = [MessageInputChooseType, SvgName, string]

/**
 * Gives two items for a game group, five for "zovriGroup", which has no "share", and six for
 * others. It is never empty, which the focus code above relies on.
 */
function itemsFor(groupType: GroupChatTypeEnum): Item[] {
  const photos: Item[] = [
    ['camera', 'ic_template_camera', S.current.camera],
    ['photos', 'ic_template_gallery', S.current.photos],
  ]
  if (groupType === 'gameGroup') return photos
  const isZorviGroup = groupType === 'zovriGroup'
  const share: Item[] = isZorviGroup ? [] : [['share', 'ic_template_share', S.current.share]]
  return [
    ['game', 'ic_template_game', isZorviGroup ? S.current.gameTazuri : S.current.plots],
    ['character', 'ic_template_character', isZorviGroup ? 'Character' : S.current.characters],
    ['template', 'ic_template_chat', S.current.filters],
    ...share,
    ...photos,
  ]
}
