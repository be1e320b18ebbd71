import { page } from '../core/navigator/page'
import type { SearchUserBean } from '../model/person/SearchUserBean'

/** Finds anybody by name, number or address, and closes with whom the user has made a contact. */
export const newContactPage = page<object, SearchUserBean>(
  '/NewContactPage',
  async () => (await import('../groups/people/NewContactPage')).NewContactPage,
  { kind: 'sheet' },
)
