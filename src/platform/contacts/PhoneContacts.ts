/** An entry of the phone's address book. */
export interface PhoneContact {
  identifier?: string
  displayName?: string
  givenName?: string
  familyName?: string
  phones: readonly string[]
  emails: readonly string[]
}

/** The phone's contact picker. The app only gets the contacts that the user picks, never the whole address book. */
export interface PhoneContacts {
  /** False on devices without a contact picker, such as desktop computers. */
  readonly isAvailable: boolean
  /** Needs a user gesture. Resolves to undefined if the user picks nobody. */
  pick(): Promise<PhoneContact[] | undefined>
}

interface ContactsManager {
  select(
    properties: string[],
    options: { multiple: boolean },
  ): Promise<{ name?: string[]; tel?: string[]; email?: string[] }[]>
}

const contactsManager = (): ContactsManager | undefined =>
  (globalThis.navigator as (Navigator & { contacts?: ContactsManager }) | undefined)?.contacts

export const browserContacts: PhoneContacts = {
  get isAvailable() {
    return contactsManager()?.select !== undefined
  },

  async pick() {
    try {
      const picked = (await contactsManager()?.select(['name', 'tel', 'email'], { multiple: true })) ?? []
      if (picked.length === 0) return undefined
      return picked.map(({ name, tel = [], email = [] }) => ({
        displayName: name?.[0],
        phones: tel,
        emails: email,
      }))
    } catch {
      return undefined
    }
  },
}
