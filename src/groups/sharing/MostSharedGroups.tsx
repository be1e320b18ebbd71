/*
 * Shows the controller's recent groups as checkboxes. The selection is kept in the controller
 * rather than here, because ShareSheet reads it too: the first selected group makes it swap its
 * actions for the send panel.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { GroupAvatar } from './GroupAvatar'
import styles from './MostSharedGroups.module.css'
import type { ShareController } from './ShareController'

/** The groups that the user shares with most often. Several can be selected. */
export const MostSharedGroups = observer(function MostSharedGroups({
  controller,
}: {
  controller: ShareController
}) {
  return (
    <section className={styles.section}>
      <h2>{S.current.recentForwards}</h2>
      <ul>
        {controller.recentForwards.map((group) => {
          // Matching by object identity works because every group here comes from the controller's
          // own list. Toggling replaces `selectedGroups` instead of changing it in place, which is
          // what makes this observer render again.
          const isSelected = controller.selectedGroups.includes(group)
          return (
            <li key={group.imGroupId}>
              <button
                type="button"
                role="checkbox"
                aria-checked={isSelected}
                onClick={() => controller.toggleGroup(group)}
              >
                <GroupAvatar avatars={group.avatars} size={56} />
                {isSelected && <SvgIcon className={styles.mark} name="share_selected" size={20} />}
                <span>{group.name}</span>
              </button>
            </li>
          )
        })}
      </ul>
    </section>
  )
})
