/*
 * Sums up the assistant's looks and character in a group and leads to the pages that change them.
 * The heading opens the whole persona, the name with the avatar opens the profile, and each tag
 * opens its own trait. All of it is read from the group, so changes made on those pages show up
 * here by themselves.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import type { GroupChat } from '../../model/group/GroupChat'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { assistantPersonaPage, assistantProfilePage } from '../pages'
import { PersonaTags } from './PersonaTags'
import styles from './ZorviPersonaPreviewSection.module.css'

/** The assistant's name, avatar and persona in a group. Each can be changed. */
export const ZorviPersonaPreviewSection = observer(function ZorviPersonaPreviewSection({
  group,
}: {
  group: GroupChat
}) {
  // The tags are buttons too, so they stand beside the other two: HTML allows no button inside a
  // button.
  return (
    <section className={styles.section}>
      <button type="button" className={styles.head} onClick={() => void assistantPersonaPage.open({ group })}>
        <h2>{S.current.zorviPersona}</h2>
        <SvgIcon name="go" size={16} />
      </button>
      <button
        type="button"
        className={styles.assistant}
        onClick={() => void assistantProfilePage.open({ group })}
      >
        <GroupMemberAvatar avatarUrl={group.assistantAvatar} width={40} height={40} radius={8} isAssistant />
        <b>{group.assistantName}</b>
        <SvgIcon name="ic_icon_edit_nick_name" size={20} />
      </button>
      <PersonaTags group={group} showEnglishZodiac />
    </section>
  )
})
