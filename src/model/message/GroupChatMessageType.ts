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
