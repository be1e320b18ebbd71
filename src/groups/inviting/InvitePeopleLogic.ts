import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { currentUserId } from '../../core/currentUserId'
import { normalizeForSearch } from '../../core/format/normalizeForSearch'
import { type Decoded, listOf, parseJsonObject, recordOf, required, text } from '../../core/json/Codec'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { fetchGroupId } from '../../im/loadMembers'
import { errorMessageFor } from '../../l10n/errorMessageFor'
import type { GroupChat } from '../../model/group/GroupChat'
import { AppUserAddressBook } from '../../model/person/AppUserAddressBook'
import { getInviteSuggestions, searchUsers } from '../../model/person/peopleEndpoints'
import { SearchUserBean } from '../../model/person/SearchUserBean'
import { browserContacts, type PhoneContacts } from '../../platform/contacts/PhoneContacts'
import { ContactPersonDatabaseController } from '../../user/ContactPersonDatabaseController'
import { ContactsAnswer, contactsConsent } from '../contactsConsent'
import { GroupManageUtils } from '../GroupManageUtils'
import { applyPhoneBookNames } from './applyPhoneBookNames'

const CachedContact = recordOf({ name: required(text), phone: required(text), email: required(text) })
/** Persisted, so that the contacts show up immediately the next time. */
const ContactsCache = recordOf({
  /** Picked from the phone book. */
  contacts: required(listOf(CachedContact)),
  /** The users that the back end returned last. */
  people: required(listOf(SearchUserBean)),
})

const phoneNumberOrEmailPattern = /^(\+?[\d()-]{7,}|[^@]+@[^@]+\.[^@]{2,})$/

/** The users who can be invited to a group, and those who are selected. */
export class InvitePeopleLogic {
  /** In the order of selection. */
  selectedMembers: readonly SearchUserBean[] = []
  isContactsLoaded = false
  /** Why the contacts failed to load. */
  errorMessage = ''
  searchText = ''
  /** True if the user has ever picked contacts from the phone book. */
  hasPermission = false
  private readonly contactDatabase = locator.find(ContactPersonDatabaseController)
  private allContacts: readonly SearchUserBean[] = []
  /** Users whose phone number or email address is the search text, which only the back end can tell. */
  private exactMatchIds: ReadonlySet<string | undefined> = new Set()
  /** Older responses are ignored, because they lack contacts that were picked since. */
  private latestRequestId = 0
  /** Per user, because another one may sign in on this device. */
  private readonly cacheKey = `new_invite_people_contacts_cache-${currentUserId()}`

  constructor(
    /** Undefined for a new group. */
    private readonly group?: GroupChat,
    private readonly phoneContacts: PhoneContacts = browserContacts,
  ) {
    makeObservable<this, 'allContacts' | 'exactMatchIds'>(this, {
      selectedMembers: observableRef,
      isContactsLoaded: observable,
      errorMessage: observable,
      searchText: observable,
      hasPermission: observable,
      allContacts: observableRef,
      exactMatchIds: observableRef,
      contactList: computed,
      toggleMemberSelected: action,
      onTextChanged: action,
    })
  }

  /** The contacts that match the search text. A search also finds selected users who aren't contacts. */
  get contactList(): readonly SearchUserBean[] {
    const text = this.searchText.replace(/\s/g, '')
    if (text === '') return this.allContacts
    if (!GroupManageUtils.isValidSearchInput(text)) return []
    const query = normalizeForSearch(text)
    const contactIds = new Set(this.allContacts.map(({ user_id }) => user_id))
    const others = this.selectedMembers.filter(({ user_id }) => !contactIds.has(user_id))
    return [...this.allContacts, ...others].filter(
      ({ user_id, appUserName, user_name, user_phone, registration_credential }) =>
        this.exactMatchIds.has(user_id) ||
        [
          this.contactDatabase.remarkNameOf(user_id),
          appUserName,
          user_name,
          user_phone,
          registration_credential,
        ].some((value) => normalizeForSearch((value ?? '').replace(/\s/g, '')).includes(query)),
    )
  }

  /** True if the browser has a contact picker. It returns only the contacts that the user picks each time. */
  get canPickContacts(): boolean {
    return this.phoneContacts.isAvailable
  }

  /** True until the user has either picked contacts or declined. */
  get shouldExplainContactsAccess(): boolean {
    return this.canPickContacts && contactsConsent.getContactDialogShown() === ContactsAnswer.none
  }

  isSelected({ user_id: id }: SearchUserBean): boolean {
    return this.selectedMembers.some(({ user_id }) => user_id === id)
  }

  /** True if the user is already in the group and can't be invited again. */
  isMember({ user_id, is_member = false }: SearchUserBean): boolean {
    return is_member || (this.group?.members.some(({ id }) => id === user_id) ?? false)
  }

  onTextChanged(text: string): void {
    this.searchText = text
    this.exactMatchIds = new Set()
    void this.findExactMatches(text)
  }

  toggleMemberSelected(user: SearchUserBean): void {
    this.selectedMembers = this.isSelected(user)
      ? this.selectedMembers.filter(({ user_id }) => user_id !== user.user_id)
      : [...this.selectedMembers, user]
  }

  /**
   * Shows cached contacts first, unless the group's members, who can't be invited again, aren't known yet. Then loads
   * suggested users and those who match the picked contacts.
   */
  async loadContacts(): Promise<void> {
    const requestId = ++this.latestRequestId
    const { contacts, people } = this.cachedContacts
    const areMembersKnown = !this.group || this.group.members.length > 0
    runInAction(() => {
      this.hasPermission = contacts.length > 0
      if (this.allContacts.length === 0 && areMembersKnown) this.allContacts = people
      this.isContactsLoaded = this.allContacts.length > 0
    })
    const address_book = contacts.flatMap(({ phone }) => phone || [])
    const group_id = this.group ? await fetchGroupId(this.group) : ''
    const response = await ask(getInviteSuggestions, { address_book, group_id })
    if (requestId !== this.latestRequestId) return
    const { data } = response
    runInAction(() => {
      this.errorMessage = data ? '' : errorMessageFor(response)
      if (data) this.allContacts = applyPhoneBookNames(contacts, data)
      const members = new Set(
        this.allContacts.filter((user) => this.isMember(user)).map((user) => user.user_id),
      )
      this.selectedMembers = this.selectedMembers.filter(({ user_id }) => !members.has(user_id))
      this.isContactsLoaded = true
    })
    if (data) this.cacheContacts(contacts)
  }

  /** Remembers that the user declined, so that the app doesn't ask again on its own. */
  declineContactsAccess(): void {
    contactsConsent.setContactDialogShown(ContactsAnswer.declined)
  }

  /** Lets the user pick contacts, in addition to those picked earlier. Requires a user gesture. */
  async pickContacts(): Promise<void> {
    const picked = await this.phoneContacts.pick()
    contactsConsent.setContactDialogShown(picked ? ContactsAnswer.accepted : ContactsAnswer.declined)
    if (!picked) return
    const contactsByAddress = new Map(
      this.cachedContacts.contacts.map((contact) => [contact.phone + contact.email, contact]),
    )
    for (const contact of picked.map((entry) => AppUserAddressBook.fromContact(entry))) {
      if (contact.phone || contact.email) contactsByAddress.set(contact.phone + contact.email, contact)
    }
    this.cacheContacts([...contactsByAddress.values()])
    await this.loadContacts()
  }

  private async findExactMatches(text: string): Promise<void> {
    const user_info = text.replace(/\s/g, '')
    if (!phoneNumberOrEmailPattern.test(user_info)) return
    const { data = [] } = await ask(searchUsers, { user_info })
    runInAction(() => {
      if (text === this.searchText) this.exactMatchIds = new Set(data.map(({ user_id }) => user_id))
    })
  }

  private get cachedContacts(): Decoded<typeof ContactsCache> {
    const text = locator.find(StorageService).storage.get(this.cacheKey)
    return ContactsCache.read(parseJsonObject(String(text))) ?? { contacts: [], people: [] }
  }

  private cacheContacts(contacts: readonly Decoded<typeof CachedContact>[]): void {
    // `is_member` depends on the group.
    const people = this.allContacts.map((user) => ({ ...user, is_member: false }))
    const cache = { contacts: contacts.map(({ name, phone, email }) => ({ name, phone, email })), people }
    locator.find(StorageService).storage.set(this.cacheKey, JSON.stringify(cache))
  }
}
