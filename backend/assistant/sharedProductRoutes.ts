import { recordShare } from '../../src/model/product/productCalls'
import type { Backend } from '../Backend'
import { Refusal } from '../Refusal'
import { serve } from '../serve'
import { type AssistantState, productCard } from './makeProduct'
import type { ProductAccess } from './products/ProductAccess'

/** Links to what the assistant has made. */
export function sharedProductRoutes(
  backend: Backend,
  { products }: AssistantState,
  readers: ProductAccess,
): void {
  const { accounts, groups, groupMessages } = backend

  /**
   * Who has seen the product before comes to it. Others need the name that its address has, which only readers know,
   * and get it in a new group. The person who has sent the link is in it if the two know each other: any page can lead
   * its visitors to a link, and members see each other's addresses.
   */
  serve(backend, recordShare, (question, person, { request }) => {
    const { conversation_id: name, sharer_user_id: sharerId } = question
    const product = products.byUrlName(name) ?? products.get(name)
    const known = product && readers.groupWithAccess(person.id, product.id)
    if (known) return { success: true, data: { group_id: known.id } }
    const sharer = accounts.byId(sharerId)
    const mayShow =
      sharer && product === products.byUrlName(name) && readers.canRead(sharerId, product?.id ?? '')
    if (!product || !mayShow) throw new Refusal(404, 'This is gone, or was never shared with you.')
    const members = groups.usersWithVisibleContact(person.id).has(sharerId) ? [sharerId] : []
    const group = groups.create(person.id, product.title, { members })
    readers.grantAccess(product.id, group)
    groupMessages.post(group, productCard(product, backend.originOf(request)))
    return { success: true, data: { group_id: group.id } }
  })
}
