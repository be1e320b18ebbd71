/** Types of conversations. `zovriGroup` is the user's private chat with the assistant. */
export type GroupChatTypeEnum = 'ordinaryGroup' | 'zovriGroup' | 'gameGroup'
