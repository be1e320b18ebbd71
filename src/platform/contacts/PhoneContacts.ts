/** Somebody in the phone's address book. */
export interface PhoneContact {
  identifier?: string
  displayName?: string
  givenName?: string
  familyName?: string
  phones: readonly string[]
  emails: readonly string[]
}

/** The phone's address book. It stays closed: the user hands over the people that they pick. */
export interface PhoneContacts {
  /** False where there is none, as on a computer. */
  readonly isAvailable: boolean
  /** Call it from a tap. Undefined when the user has picked nobody. */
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
