import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { currentUserId } from '../../core/currentUserId'
import { normalizeForSearch } from '../../core/format/normalizeForSearch'
import { type Decoded, listOf, parseJsonObject, recordOf, required, text } from '../../core/json/Codec'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { fetchGroupId } from '../../im/loadGroup'
import { errorMessageFor } from '../../l10n/errorMessageFor'
import type { GroupChat } from '../../model/group/GroupChat'
import { AppUserAddressBook } from '../../model/person/AppUserAddressBook'
import { matchPhoneContacts } from '../../model/person/peopleCalls'
import { SearchUserBean } from '../../model/person/SearchUserBean'
import { browserContacts, type PhoneContacts } from '../../platform/contacts/PhoneContacts'
import { ContactPersonDatabaseController } from '../../user/ContactPersonDatabaseController'
import { contactsConsent } from '../contactsConsent'
import { GroupManageUtils } from '../GroupManageUtils'
import { matchContacts } from './matchContacts'

const CachedContact = recordOf({ name: required(text), phone: required(text), email: required(text) })
/** What the phone remembers between two invitations. */
const ContactsCache = recordOf({
  /** Picked from the phone book. */
  contacts: required(listOf(CachedContact)),
  /** Whom the back end knew the last time. */
  people: required(listOf(SearchUserBean)),
})

/** Who can be invited into a group, and who is. */
export class InvitePeopleLogic {
  /** In the order in which they were chosen. */
  selectedMembers: readonly SearchUserBean[] = []
  isContactsLoaded = false
  /** Why the back end could not say who can be invited. */
  errorMessage = ''
  searchText = ''
  /** The user has handed over people of the phone book, now or earlier. */
  hasPermission = false
  private readonly contactDatabase = locator.find(ContactPersonDatabaseController)
  private allContacts: readonly SearchUserBean[] = []
  /** The last one counts: an earlier answer doesn't know whom the user has handed over since. */
  private latestRequestId = 0
  /** The next user of this phone has friends of their own. */
  private readonly cacheKey = `new_invite_people_contacts_cache-${currentUserId()}`

  constructor(
    /** Missing while it is still to be made. */
    private readonly group?: GroupChat,
    private readonly phoneContacts: PhoneContacts = browserContacts,
  ) {
    makeObservable<this, 'allContacts'>(this, {
      selectedMembers: observableRef,
      isContactsLoaded: observable,
      errorMessage: observable,
      searchText: observable,
      hasPermission: observable,
      allContacts: observableRef,
      contactList: computed,
      toggleMemberSelected: action,
      onTextChanged: action,
    })
  }

  /** With a search, also people who were chosen in an earlier one. */
  get contactList(): readonly SearchUserBean[] {
    const text = this.searchText.replace(/\s/g, '')
    if (text === '') return this.allContacts
    if (!GroupManageUtils.isValidSearchInput(text)) return []
    const words = normalizeForSearch(text)
    const known = new Set(this.allContacts.map(({ user_id }) => user_id))
    const others = this.selectedMembers.filter(({ user_id }) => !known.has(user_id))
    return [...this.allContacts, ...others].filter(
      ({ user_id, appUserName, user_name, user_phone, registration_credential }) =>
        [
          this.contactDatabase.remarkNameOf(user_id),
          appUserName,
          user_name,
          user_phone,
          registration_credential,
        ].some((value) => normalizeForSearch((value ?? '').replace(/\s/g, '')).includes(words)),
    )
  }

  /** The phone has a phone book: each time the user hands over people of their choice. */
  get canPickContacts(): boolean {
    return this.phoneContacts.isAvailable
  }

  /** True the first time, when the user is to be told what the phone book is good for. */
  get shouldExplainContactsAccess(): boolean {
    return this.canPickContacts && contactsConsent.getContactDialogShown() === 0
  }

  isSelected({ user_id: id }: SearchUserBean): boolean {
    return this.selectedMembers.some(({ user_id }) => user_id === id)
  }

  /** Nobody can be invited twice. */
  isMember({ user_id, is_member = false }: SearchUserBean): boolean {
    return is_member || (this.group?.members.some(({ id }) => id === user_id) ?? false)
  }

  onTextChanged(text: string): void {
    this.searchText = text
  }

  toggleMemberSelected(person: SearchUserBean): void {
    this.selectedMembers = this.isSelected(person)
      ? this.selectedMembers.filter(({ user_id }) => user_id !== person.user_id)
      : [...this.selectedMembers, person]
  }

  /** Those of the last time at once, if it is known who of them is a member; then whom the back end suggests and knows of the phone book. */
  async loadContacts(): Promise<void> {
    const attempt = ++this.latestRequestId
    const { contacts, people } = this.cachedContacts
    const areMembersKnown = !this.group || this.group.members.length > 0
    runInAction(() => {
      this.hasPermission = contacts.length > 0
      if (this.allContacts.length === 0 && areMembersKnown) this.allContacts = people
      this.isContactsLoaded = this.allContacts.length > 0
    })
    const address_book = contacts.flatMap(({ phone }) => phone || [])
    const group_id = this.group ? await fetchGroupId(this.group) : ''
    const reply = await ask(matchPhoneContacts, { address_book, group_id })
    if (attempt !== this.latestRequestId) return
    const { data } = reply
    runInAction(() => {
      this.errorMessage = data ? '' : errorMessageFor(reply)
      if (data) this.allContacts = matchContacts(contacts, data)
      const members = new Set(this.allContacts.filter((one) => this.isMember(one)).map((one) => one.user_id))
      this.selectedMembers = this.selectedMembers.filter(({ user_id }) => !members.has(user_id))
      this.isContactsLoaded = true
    })
    if (data) this.cacheContacts(contacts)
  }

  /** The user declined to hand over anybody, and isn't asked again unasked. */
  declineContacts(): void {
    contactsConsent.setContactDialogShown(2)
  }

  /** Call it from a tap. */
  async pickContacts(): Promise<void> {
    const picked = await this.phoneContacts.pick()
    contactsConsent.setContactDialogShown(picked ? 1 : 2)
    if (!picked) return
    const known = new Map(
      this.cachedContacts.contacts.map((contact) => [contact.phone + contact.email, contact]),
    )
    for (const contact of picked.map((one) => AppUserAddressBook.fromContact(one))) {
      if (contact.phone || contact.email) known.set(contact.phone + contact.email, contact)
    }
    this.cacheContacts([...known.values()])
    await this.loadContacts()
  }

  private get cachedContacts(): Decoded<typeof ContactsCache> {
    const text = locator.find(StorageService).storage.get(this.cacheKey)
    return ContactsCache.read(parseJsonObject(String(text))) ?? { contacts: [], people: [] }
  }

  private cacheContacts(contacts: readonly Decoded<typeof CachedContact>[]): void {
    // Who is a member already depends on the group.
    const people = this.allContacts.map((person) => ({ ...person, is_member: false }))
    const kept = { contacts: contacts.map(({ name, phone, email }) => ({ name, phone, email })), people }
    locator.find(StorageService).storage.set(this.cacheKey, JSON.stringify(kept))
  }
}
