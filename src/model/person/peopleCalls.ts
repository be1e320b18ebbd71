import { endpoint, optional, successOrClientError } from '../../core/api/endpoint'
import { flag, integer, listOf, recordOf, strictly, text, withDefault } from '../../core/json/Codec'
import { groupId } from '../group/ids'
import { SearchUserBean } from './SearchUserBean'
import { UserShipModel } from './UserShipModel'

/** Whatever else is answered: nobody was found. */
const foundUsers = withDefault([], listOf(SearchUserBean))

/**
 * Which of these phone numbers belong to accounts; besides, whom the back end suggests. `group_id` is empty while the
 * group is still to be made.
 */
export const matchPhoneContacts = endpoint(
  'POST',
  '/api/group_chat/check_address_book',
  { address_book: listOf(text), group_id: groupId },
  foundUsers,
  // A phone book comes whole, however many people its owner knows.
  { statusRange: successOrClientError, maxRequestBytes: 300_000 },
)

/** Finds people by name, phone number or e-mail address. */
export const searchUsers = endpoint(
  'GET',
  '/api/group_chat/get_addable_users',
  { user_info: text },
  foundUsers,
  {
    statusRange: successOrClientError,
  },
)

/** The signed-in user's contacts, and the names that the user gives them. `relationship_type` is 1. */
export const getRelationships = endpoint(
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

export const setRelationship = endpoint(
  'POST',
  '/api/group_chat/set_user_relationship',
  {
    target_user_id: text,
    relationship_type: integer,
    option_type: integer,
    friend_source: optional(integer),
    remark_name: optional(text),
    is_toWay: optional(flag),
  },
  recordOf({ success: flag, message: text, data: UserShipModel }),
)

/** The same call to give a contact another name. Otherwise its first answer counts: were they one before? */
export const renameContact: typeof setRelationship = { ...setRelationship, isIdempotent: true }
