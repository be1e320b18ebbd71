/*
 * Renders a bottom sheet about one person in a group chat, and picks its content by comparing the
 * person's id with those of the assistant and of the current user. The details come from the
 * person passed in, overlaid with the matching entry of the group's member list. For somebody
 * else, the contact button either saves the person or, if they are a contact already, opens a
 * rename dialog above the sheet. That dialog remembers both routes, so that a successful save can
 * remove them together.
 */
import { observer } from 'mobx-react-lite'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { currentUserId } from '../../core/currentUserId'
import { omitDefaultAvatar } from '../../core/environment/omitDefaultAvatar'
import { navigator } from '../../core/navigator/Navigator'
import { page } from '../../core/navigator/page'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import type { GroupChat } from '../../model/group/GroupChat'
import { assistantId, type GroupChatMentionUserModel } from '../../model/message/GroupChatMentionUserModel'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { BottomSheet } from '../../ui/dialogs/BottomSheet'
import { CommonInputConfirmDialog } from '../../ui/dialogs/CommonInputConfirmDialog'
import { MediaPreviewDialog } from '../../ui/media/preview/MediaPreviewDialog'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { ContactPersonDatabaseController } from '../../user/ContactPersonDatabaseController'
import { assistantProfilePage } from '../pages'
import { PersonaTags } from '../persona/PersonaTags'
import styles from './PersonInfoPage.module.css'

interface Props {
  person: GroupChatMentionUserModel
  group: GroupChat
}

/** Profile of a group member. Users can be saved as contacts and renamed, and the assistant can be customized. */
export const PersonInfoPage = observer(function PersonInfoPage({ person, group }: Props) {
  const contacts = locator.find(ContactPersonDatabaseController)
  const { id = '' } = person
  const isAssistant = id === assistantId
  // Decides whether the contact button appears, so that users can save neither themselves nor the
  // assistant as a contact.
  const isOtherUser = !isAssistant && id !== currentUserId()
  // The empty object keeps the destructuring below working while the member list is still empty,
  // or if the person isn't in it.
  const member = group.members.find((member) => member.id === id) ?? {}
  // The member's fields win over the person's, because they are spread last. A key that the member
  // holds as undefined still hides the person's value.
  const { authentication, user_phone, email } = { ...person, ...member }
  // The assistant's picture belongs to the group rather than to the person. An empty URL disables
  // the avatar button below, so the preview can't open without an image.
  const avatarUrl = isAssistant ? group.assistantAvatar : omitDefaultAvatar(person.avatar_url ?? '')
  const showAvatar = () => {
    // `as const` keeps `type` as the literal 'image' instead of widening it to string.
    const item = { url: avatarUrl, type: 'image', cover: '', thumbnail: avatarUrl } as const
    void MediaPreviewDialog.show({ mediaItems: [{ ...item, size: 0, isTemplate: false }] })
  }
  const editAssistant = () => {
    locator.find(AnalyticsManager).event(AnalyticEvent.groupChatZorviAvatarChanged)
    void assistantProfilePage.open({ group })
  }
  return (
    <BottomSheet className={styles.card}>
      <div className={styles.avatar}>
        <button type="button" aria-label={S.current.fullImage} disabled={!avatarUrl} onClick={showAvatar}>
          <GroupMemberAvatar
            avatarUrl={avatarUrl}
            width={72}
            height={72}
            radius={8}
            isAssistant={isAssistant}
          />
        </button>
        {isAssistant ? (
          <button
            type="button"
            className={styles.edit}
            aria-label={S.current.zorviInformation}
            onClick={editAssistant}
          >
            <SvgIcon name="mine_edit_avatar" size={24} />
          </button>
        ) : (
          authentication && <SvgIcon className={styles.verified} name="ic_big_v" size={16} />
        )}
      </div>
      <h2>{isAssistant ? group.assistantName : contacts.displayNameOf(person)}</h2>
      {!isAssistant && <p>{user_phone || person.phone || email}</p>}
      {isAssistant && <PersonaTags group={group} />}
      {isOtherUser && (
        <button
          type="button"
          className={styles.contact}
          onClick={() => (contacts.isContact(id) ? openRenameDialog(id) : void contacts.addContact(id))}
        >
          {contacts.isContact(id) ? S.current.editName : S.current.saveToContact}
        </button>
      )}
    </BottomSheet>
  )
})

const renameDialog = page('/CommonInputConfirmDialog', () => CommonInputConfirmDialog, { kind: 'dialog' })

/** Lets the user rename a contact. Saving closes the dialog and the profile. */
function openRenameDialog(userId: string): void {
  // Read before the dialog opens, while the profile that the user tapped in is still on top.
  const profile = navigator.top!
  const confirm = async (name: string) => {
    // Taken before the request, because something else may be on top by the time it ends.
    const dialog = navigator.top!
    // A name made up of spaces is ignored, and the dialog stays open.
    if (name.trim() === '') return
    // If the name couldn't be stored, both routes stay, so that the user can try again.
    if (!(await locator.find(ContactPersonDatabaseController).setRemarkName(userId, name))) return
    navigator.remove(dialog)
    navigator.remove(profile)
  }
  void renameDialog.open({
    title: S.current.editName,
    hint: S.current.inputName,
    cancelText: S.current.cancel,
    confirmText: S.current.confirm,
    onCancel: () => navigator.pop(),
    onConfirm: (name: string) => void confirm(name),
  })
}
