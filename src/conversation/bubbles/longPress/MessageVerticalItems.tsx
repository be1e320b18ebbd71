/*
 * Renders one entry of the message menu, looking up its icon and label by the item's type and
 * leaving the action to the caller.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../../../l10n/S'
import type { SvgName } from '../../../ui/pictures/SvgName'
import { SvgIcon } from '../../../ui/widgets/SvgIcon'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import type { MessageItemVerticalType } from './MessageLongTapVerticalTools'
import styles from './MessageVerticalItems.module.css'

/**
 * Being a Record over the type, this and the labels below fail to compile if a new menu item lacks
 * an entry.
 */
const icons: Record<MessageItemVerticalType, SvgName> = {
  quote: 'icon_quote',
  copy: 'icon_copy',
  recall: 'icon_recall',
  forward: 'icon_forward',
  translation: 'icon_translate',
  report: 'icon_icon_report',
}

/**
 * Functions, so that the language is read when an item renders and not fixed when the module
 * loads.
 */
const labels: Record<MessageItemVerticalType, () => string> = {
  quote: () => S.current.quote,
  copy: () => S.current.copy,
  recall: () => S.current.recall,
  forward: () => S.current.forward,
  translation: () => S.current.translation,
  report: () => S.current.report,
}

/** An item of the message menu. */
export const MessageVerticalItems = observer(function MessageVerticalItems({
  type,
  onTap,
}: {
  type: MessageItemVerticalType
  onTap: () => void
}) {
  return (
    <TapHigh className={styles.item} onTap={onTap}>
      <SvgIcon name={icons[type]} size={20} />
      <span>{labels[type]()}</span>
    </TapHigh>
  )
})
