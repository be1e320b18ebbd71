import { call } from '../../core/api/call'
import { listOf, text } from '../../core/json/Codec'
import { groupId } from '../group/ids'
import { SearchUserBean } from './SearchUserBean'

const people = listOf(SearchUserBean)

/**
 * Which of these phone numbers belong to accounts; besides, whom the back end suggests. `group_id` is empty while the
 * group is still to be made.
 */
export const checkAddressBook = call(
  'POST',
  '/api/group_chat/check_address_book',
  { address_book: listOf(text), group_id: groupId },
  people,
)

/** Finds people by name, phone number or e-mail address. */
export const getAddableUsers = call('GET', '/api/group_chat/get_addable_users', { user_info: text }, people)
