import type { ImMessage } from '../../platform/im/ImClient'

let lastId = 0

/** A message as delivered by the messaging service. Sent by the back end, or by a member's app if `from` is set. */
export function testMessage(
  payload: Record<string, unknown>,
  { from, event = 'group_chat', ...overrides }: Partial<ImMessage> & { event?: string } = {},
): ImMessage {
  const id = `im-${++lastId}`
  const backEndParameter = event === 'group_custom_noti' ? event : 'app_data'
  return {
    id,
    conversationId: 'group',
    to: 'group',
    order: lastId,
    revision: lastId,
    from: from ?? 'zorvi_user_0',
    chatType: 'group',
    direction: 'receive',
    serverTime: Date.parse('2030-01-01T10:00:00Z') + lastId * 1000,
    status: 'success',
    isRead: false,
    body: {
      event,
      params: { [from ? 'app_customexts' : backEndParameter]: JSON.stringify(payload) },
    },
    ...overrides,
  }
}
