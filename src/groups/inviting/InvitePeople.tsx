import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import type { GroupChat } from '../../model/group/GroupChat'
import { newContactPage } from '../../routes/pages'
import { picture } from '../../ui/pictures/picture'
import { useRetryOnline } from '../../ui/screen/useRetryOnline'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { CustomButton } from '../../ui/widgets/CustomButton'
import { LongList } from '../../ui/widgets/lists/LongList'
import { PictureIcon } from '../../ui/widgets/PictureIcon'
import { SearchGroupsField } from '../../ui/widgets/SearchGroupsField'
import { Spinner } from '../../ui/widgets/Spinner'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { addPeopleTo, NewGroup } from '../createGroup'
import { PersonRow } from '../people/PersonRow'
import styles from './InvitePeople.module.css'
import { InvitePeopleLogic } from './InvitePeopleLogic'
import { openContactsDialog } from './openContactsDialog'
import { SelectedMembersBar } from './SelectedMembersBar'

/** Picks the people for a new group, or for the one that is given. */
export const InvitePeople = observer(function InvitePeople({ group }: { group?: GroupChat }) {
  const [logic] = useState(() => new InvitePeopleLogic(group))
  const [newGroup] = useState(() => new NewGroup())
  const [endedSearches, setEndedSearches] = useState(0)
  const { selectedMembers, contactList, isContactsLoaded } = logic
  useEffect(() => {
    void logic.loadContacts()
    if (logic.isNewToContacts) openContactsDialog(logic)
  }, [logic])
  useEffect(() => () => newGroup.abandon(), [newGroup])
  useRetryOnline(logic.failure ? () => void logic.loadContacts() : undefined)

  const done = async () => {
    const page = navigator.top!
    if (!group) {
      const created = await newGroup.startWith(selectedMembers)
      if (created) navigator.remove(page, created)
    } else if (await addPeopleTo(group, selectedMembers)) navigator.remove(page)
  }
  const addSomebodyElse = async () => {
    if (!(await newContactPage.open({}))) return
    // It may not find the new contact.
    logic.onTextChanged('')
    setEndedSearches((count) => count + 1)
    await logic.loadContacts()
  }
  const count = selectedMembers.length
  return (
    <div className={styles.page}>
      <ComAppBar
        title={group ? S.current.addPeopleToChat : S.current.createGroupChat}
        actions={
          count > 0 && (
            <TapHigh className={styles.done} onTap={() => void done()}>
              {S.current.done}({count})
            </TapHigh>
          )
        }
      />
      <SearchGroupsField
        key={endedSearches}
        hintText={S.current.inviteByUsernameEmailOrPhoneNumber}
        onChanged={(text) => logic.onTextChanged(text)}
      />
      <SelectedMembersBar logic={logic} />
      <header className={styles.head}>
        <h2>{S.current.contact}</h2>
        <TapHigh className={styles.newContact} onTap={() => void addSomebodyElse()}>
          <PictureIcon name="add_newPeople" size={20} />
          {S.current.newContact}
        </TapHigh>
      </header>
      {isContactsLoaded ? (
        <div className={styles.contacts}>
          <LongList items={contactList} keyOf={({ user_id = '' }) => user_id} rowHeight={60}>
            {(person) => (
              <PersonRow
                person={person}
                isChecked={logic.isSelected(person)}
                onTap={logic.isMember(person) ? undefined : () => logic.toggleMemberSelected(person)}
              >
                <PictureIcon name={markOf(logic.isMember(person), logic.isSelected(person))} size={20} />
              </PersonRow>
            )}
          </LongList>
          {contactList.length === 0 &&
            (logic.searchText ? (
              <p className={styles.nobody}>{S.current.noResult}</p>
            ) : (
              <div className={styles.first}>
                <img src={picture('invite_people')} alt="" />
                <p>{logic.failure || S.current.connectWithFriendsToStartAGroupChat}</p>
                {logic.failure && (
                  <CustomButton type="outlined" onPressed={() => void logic.loadContacts()}>
                    {S.current.retry}
                  </CustomButton>
                )}
                <CustomButton type="primary" onPressed={() => void addSomebodyElse()}>
                  {S.current.newContact}
                </CustomButton>
              </div>
            ))}
          {logic.canAskForContacts && (
            <div className={styles.offer}>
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

function markOf(isMember: boolean, isSelected: boolean) {
  if (isMember) return 'group_member_disable'
  return isSelected ? 'group_member_select' : 'unselected'
}
