/** Values of `message_type`, which combine the sender, the recipient and the purpose of a message. */
export const GroupChatMessageType = {
  chat: 1,
  /** Quotes another message. */
  reply: 2,
  system: 3,
  assistantReply: 4,
  atMember: 5,
  atAssistant: 6,
  share: 7,
  /** Forwarded. */
  retweet: 8,
  scene_transfer: 9,
  game_card: 10,
} as const

const nonMemberTypes: unknown[] = [
  GroupChatMessageType.system,
  GroupChatMessageType.assistantReply,
  GroupChatMessageType.retweet,
  GroupChatMessageType.scene_transfer,
  GroupChatMessageType.game_card,
]

/**
 * Prevents members from sending messages as the assistant or the back end. Unknown types are kept, so that the app can
 * ask for an update.
 */
export const toMemberMessageType = (type: unknown): number =>
  typeof type === 'number' && !nonMemberTypes.includes(type) ? type : GroupChatMessageType.chat
