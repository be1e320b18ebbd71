import { endpoint, optional, successOrClientErrorRange } from '../../core/api/endpoint'
import { flag, integer, listOf, recordOf, strictly, text, withDefault } from '../../core/json/Codec'
import { groupId } from '../group/ids'
import { SearchUserBean } from './SearchUserBean'
import { UserShipModel } from './UserShipModel'

/** Reads a response without a list as an empty list, because no users were found. */
const foundUsers = withDefault([], listOf(SearchUserBean))

/**
 * Suggests users to invite to a group: those behind the phone numbers in the user's address book, and others whom they
 * may know. `group_id` is empty if the group doesn't exist yet.
 */
export const getInviteSuggestions = endpoint(
  'POST',
  '/api/group_chat/check_address_book',
  { address_book: listOf(text), group_id: groupId },
  foundUsers,
  // Large, because the whole address book is sent in one request.
  { statusRange: successOrClientErrorRange, maxRequestBytes: 300_000 },
)

/** Finds users by name, phone number or email address. */
export const searchUsers = endpoint(
  'GET',
  '/api/group_chat/get_addable_users',
  { user_info: text },
  foundUsers,
  {
    statusRange: successOrClientErrorRange,
  },
)

/** The signed-in user's contacts, and the private names the user gave them. `relationship_type` is 1. */
export const getContacts = endpoint(
  'POST',
  '/api/group_chat/get_user_relationship',
  { relationship_type: optional(integer) },
  strictly(
    recordOf({
      success: flag,
      data: listOf(recordOf({ user_id: text, remark_name: text, relationship_type: integer })),
    }),
  ),
)

export const saveContact = endpoint(
  'POST',
  '/api/group_chat/set_user_relationship',
  {
    target_user_id: text,
    relationship_type: integer,
    /** 1 adds a contact, 3 renames one. */
    option_type: integer,
    friend_source: optional(integer),
    remark_name: optional(text),
    is_toWay: optional(flag),
  },
  recordOf({ success: flag, message: text, data: UserShipModel }),
)

/**
 * The same endpoint, but safe to retry. Adding a contact isn't, because only the first response says whether the user
 * was already a contact.
 */
export const renameContact: typeof saveContact = { ...saveContact, isRepeatable: true }
