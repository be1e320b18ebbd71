/*
 * Lists a user's contacts and saves new ones or their names. Saving answers with success false for
 * a missing account instead of throwing.
 */
import { getContacts, saveContact } from '../../src/model/person/peopleEndpoints'
import type { Backend } from '../Backend'
import { serve } from '../serve'
import { accountHandle } from './accountHandle'
import { trimAndValidateName } from './groupMembershipRoutes'

export function contactRoutes(backend: Backend): void {
  const { accounts, contacts } = backend

  serve(backend, getContacts, (_, { id }) => ({
    success: true,
    message: '',
    data: contacts.ofUser(id).map(([userId, { remarkName, type }]) => ({
      user_id: userId,
      remark_name: remarkName,
      relationship_type: type,
    })),
  }))

  serve(backend, saveContact, ({ target_user_id: targetId, remark_name, is_toWay: isMutual }, { id }) => {
    const target = accounts.byId(targetId)
    // Read before the write below, so is_friend tells whether the contact existed before this
    // request.
    const wasFriend = contacts.has(id, targetId)
    // Saving oneself writes nothing but still reports success.
    if (target && targetId !== id) {
      // A blank name skips validation and is passed on as an empty string.
      contacts.addOrRename(id, targetId, remark_name?.trim() ? trimAndValidateName(remark_name) : '')
      // The other direction gets no name, since the target hasn't chosen one.
      if (isMutual) contacts.addOrRename(targetId, id, '')
    }
    return {
      success: target !== undefined,
      message: target ? '' : 'This person no longer has an account.',
      data: {
        is_friend: wasFriend,
        target_user_is_exist: target !== undefined,
        target_user_auth_type: target ? 'email' : '',
        target_user_registration_credential: target ? accountHandle(target) : '',
      },
    }
  })
}
