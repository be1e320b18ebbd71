/*
 * Serves two jobs with one page: creating a group chat, or adding people to the existing `group`.
 * InvitePeopleLogic holds the contacts, the selection and the search text, and the observer
 * renders again when they change. Mounting starts a load; rows and SelectedMembersBar then toggle
 * the same selection. Done hands that selection to GroupCreation or addMembersToGroup, and the
 * page is removed once the call succeeds.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import type { GroupChat } from '../../model/group/GroupChat'
import { addContactPage } from '../../routes/pages'
import { svgUrl } from '../../ui/pictures/svgUrl'
import { useRetryWhenOnline } from '../../ui/screen/useRetryWhenOnline'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { CustomButton } from '../../ui/widgets/CustomButton'
import { VirtualList } from '../../ui/widgets/lists/VirtualList'
import { SearchGroupsField } from '../../ui/widgets/SearchGroupsField'
import { Spinner } from '../../ui/widgets/Spinner'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { addMembersToGroup, GroupCreation } from '../GroupCreation'
import { UserRow } from '../people/UserRow'
import styles from './InvitePeople.module.css'
import { InvitePeopleLogic } from './InvitePeopleLogic'
import { openContactsAccessDialog } from './openContactsAccessDialog'
import { SelectedMembersBar } from './SelectedMembersBar'

/** Lets the user pick members for a new group, or for `group` if it is given. */
export const InvitePeople = observer(function InvitePeople({ group }: { group?: GroupChat }) {
  // The initializer runs on the first render, so the logic keeps its selection across renders. It
  // also keeps the `group` it was created with, even if the prop changes later.
  const [logic] = useState(() => new InvitePeopleLogic(group))
  const [newGroup] = useState(() => new GroupCreation())
  // Used as the React key of the search field. Raising it remounts the field, which drops the text
  // typed into it; clearing `searchText` in the logic doesn't do that, because the field isn't
  // given that text.
  const [searchFieldKey, setSearchFieldKey] = useState(0)
  const { selectedMembers, contactList, isContactsLoaded } = logic
  // loadContacts runs synchronously up to its first await, so cached contacts are already in the
  // list when the dialog opens on top. The dialog opens as long as the user has neither picked
  // contacts nor declined.
  useEffect(() => {
    void logic.loadContacts()
    if (logic.shouldExplainContactsAccess) openContactsAccessDialog(logic)
  }, [logic])
  // The effect has nothing but a cleanup, so the creation is abandoned when the page unmounts,
  // whether or not a group was made.
  useEffect(() => () => newGroup.abandon(), [newGroup])
  // A callback is passed just while there is an error message, so a list that loaded well isn't
  // requested again through this hook.
  useRetryWhenOnline(logic.errorMessage ? () => void logic.loadContacts() : undefined)

  // Remembers the page before waiting, since another one may be on top when the request ends;
  // `remove` then takes away this page and not that one. If the call yields a falsy result, the
  // page stays open with its selection, and Done can be tapped again.
  const submit = async () => {
    const page = navigator.top!
    if (!group) {
      const created = await newGroup.createWithMembers(selectedMembers)
      // The created group becomes the result of the page, for whoever opened it.
      if (created) navigator.remove(page, created)
    } else if (await addMembersToGroup(group, selectedMembers)) navigator.remove(page)
  }
  const addNewContact = async () => {
    if (!(await addContactPage.open({}))) return
    // Clears the search, which may not match the new contact.
    logic.onTextChanged('')
    // For example, 0 becomes 1, and React replaces the field with an empty one.
    setSearchFieldKey((key) => key + 1)
    await logic.loadContacts()
  }
  // At 0 the Done button isn't rendered, so submit can't be started with an empty selection.
  const count = selectedMembers.length
  return (
    <div className={styles.page}>
      <ComAppBar
        title={group ? S.current.addPeopleToChat : S.current.createGroupChat}
        actions={
          count > 0 && (
            <TapHigh className={styles.done} onTap={() => void submit()}>
              {S.current.done}({count})
            </TapHigh>
          )
        }
      />
      <SearchGroupsField
        key={searchFieldKey}
        hintText={S.current.inviteByUsernameEmailOrPhoneNumber}
        onChanged={(text) => logic.onTextChanged(text)}
      />
      <SelectedMembersBar logic={logic} />
      <header className={styles.head}>
        <h2>{S.current.contact}</h2>
        <TapHigh className={styles.newContact} onTap={() => void addNewContact()}>
          <SvgIcon name="add_newPeople" size={20} />
          {S.current.newContact}
        </TapHigh>
      </header>
      {isContactsLoaded ? (
        <div className={styles.contacts}>
          <VirtualList items={contactList} getKey={({ user_id = '' }) => user_id} rowHeight={60}>
            {(user) => (
              <UserRow
                user={user}
                isChecked={logic.isSelected(user)}
                onTap={logic.isMember(user) ? undefined : () => logic.toggleMemberSelected(user)}
              >
                <SvgIcon name={getCheckboxIcon(logic.isMember(user), logic.isSelected(user))} size={20} />
              </UserRow>
            )}
          </VirtualList>
          {contactList.length === 0 &&
            (logic.searchText ? (
              <p className={styles.noResult}>{S.current.noResult}</p>
            ) : (
              <div className={styles.noContacts}>
                <img src={svgUrl('invite_people')} alt="" />
                <p>{logic.errorMessage || S.current.connectWithFriendsToStartAGroupChat}</p>
                {logic.errorMessage && (
                  <CustomButton type="outlined" onPressed={() => void logic.loadContacts()}>
                    {S.current.retry}
                  </CustomButton>
                )}
                <CustomButton type="primary" onPressed={() => void addNewContact()}>
                  {S.current.newContact}
                </CustomButton>
              </div>
            ))}
          {logic.canPickContacts && (
            <div className={styles.contactsAccess}>
              {!logic.hasPermission && (
                <p>
                  {
                    S.current
                      .zorviNeedsPermissionForFullContactAccessToEnsureYouCanCreateGroupChatsDirectlyFromYourContacts
                  }
                </p>
              )}
              <CustomButton type="outlined" onPressed={() => void logic.pickContacts()}>
                {logic.hasPermission ? S.current.myContacts : S.current.enableContactsAccess}
              </CustomButton>
            </div>
          )}
        </div>
      ) : (
        <div className={styles.loading}>
          <Spinner size={28} />
        </div>
      )}
    </div>
  )
})

/**
 * Membership wins over selection: a user who is both gets the disabled icon, matching the row,
 * which has no tap handler for members.
 */
function getCheckboxIcon(isMember: boolean, isSelected: boolean) {
  if (isMember) return 'group_member_disable'
  return isSelected ? 'group_member_select' : 'unselected'
}
