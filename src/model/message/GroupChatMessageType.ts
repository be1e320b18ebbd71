/** Who or what a message is from, and to whom. */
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
 * What a member's message counts as, whatever it says it is: nobody speaks for the assistant or for the back end. A type
 * that only newer versions know stays, and is shown as such.
 */
export const sanitizeMessageType = (type: unknown): number =>
  typeof type === 'number' && !nonMemberTypes.includes(type) ? type : GroupChatMessageType.chat
