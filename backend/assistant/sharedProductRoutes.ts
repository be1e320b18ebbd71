import { GroupType } from '../../src/model/group/GroupExtension'
import { getOrCreateSharedProductGroup } from '../../src/model/product/productEndpoints'
import type { Backend } from '../Backend'
import { isMember } from '../groups/Groups'
import { HttpError } from '../HttpError'
import { serve } from '../serve'
import { type AssistantState, productCard } from './makeProduct'
import type { ProductAccess } from './products/ProductAccess'

/** Opens links to products that the assistant has made. */
export function sharedProductRoutes(
  backend: Backend,
  { products }: AssistantState,
  productAccess: ProductAccess,
): void {
  const { accounts, groups, groupMessages } = backend

  /**
   * Opens the group in which the user has access to the product. Users without access need a link with the product's
   * secret key, and get a new group.
   */
  serve(backend, getOrCreateSharedProductGroup, (question, user, { request }) => {
    const { conversation_id: nameOrId, sharer_user_id: sharerId } = question
    const productByKey = products.byIdWithKey(nameOrId)
    const product = productByKey ?? products.get(nameOrId)
    const existingGroup = product && productAccess.groupWithAccess(user.id, product.id)
    if (existingGroup) return { success: true, data: { group_id: existingGroup.id } }
    const sharer = accounts.byId(sharerId)
    const isValidShare =
      sharer && product === productByKey && productAccess.canRead(sharerId, product?.id ?? '')
    if (!product || !isValidShare) throw new HttpError(404, 'This is gone, or was never shared with you.')
    // Any website can open such a link, so only add the sharer if the two already share a chat. Strangers can meet in
    // games.
    const sharesChat = groups
      .ofUser(user.id)
      .some((group) => group.type !== GroupType.game && isMember(group, sharerId))
    const members = sharesChat ? [sharerId] : []
    const group = groups.create(user.id, product.title, { members })
    productAccess.grantAccess(product.id, group)
    groupMessages.post(group, productCard(product, backend.originOf(request)))
    return { success: true, data: { group_id: group.id } }
  })
}
