/*
 * Fills an empty app with sample groups: it creates the groups, posts all their messages in order
 * of age, and then marks how far each member has read. The steps depend on each other, because
 * posting needs the created groups, and the read marks need the orders that posting returns. A
 * stored flag makes later calls do nothing.
 */
import type { Backend } from '../Backend'
import { imUserId } from '../messaging/imUserId'
import { assistantId } from './Groups'
import { MessageType } from './MessagePayload'

const [ana, ben, chloe, zorvi] = ['1000000001', '1000000002', '1000000003', assistantId]

interface DemoGroup {
  name: string
  /**
   * File name of a ready-made picture, without the .svg that is added when the group is created.
   */
  image: string
  /**
   * The first member becomes the owner. The assistant isn't listed here, even where it has
   * messages.
   */
  memberIds: string[]
  /** Sender id, age in minutes, text. */
  messages: [string, number, string][]
  /** Number of latest messages that the other members haven't read. */
  unreadCount: number
}

/**
 * Messages must be listed from oldest to newest, with falling ages, because the read marks below
 * match them by index to the orders collected while posting.
 */
const demoGroups: DemoGroup[] = [
  {
    name: 'Lisbon in May',
    image: 'lisbon',
    memberIds: [ana, ben, chloe],
    unreadCount: 2,
    messages: [
      [ana, 3130, 'Flights are booked!! May 14 to 18 🎉'],
      [ben, 3121, 'Finally. I need sun and custard tarts, in that order'],
      [
        chloe,
        3118,
        'I found an apartment in Alfama with a roof terrace. Three bedrooms, no fighting over the couch',
      ],
      [ben, 3112, 'Sold'],
      [ana, 2905, '@Zorvi can you plan our first day? We land at 11 and nobody wants to run around'],
      [
        zorvi,
        2904,
        'Happy to! A slow first day that stays close to the apartment:\n\n- **1 pm** Drop off the bags, lunch at a small tasca in Alfama. Grilled sardines if they have them\n- **3 pm** Walk up to **Miradouro da Graça**. It has the best view, and the climb only takes ten minutes\n- **5 pm** Tram 28 down to Chiado, coffee and a *pastel de nata*\n- **8:30 pm** Dinner near the apartment, then the roof terrace\n\nWant me to look for a table for dinner?',
      ],
      [chloe, 2900, 'A plan with two food stops before 6 pm. It knows us'],
      [ben, 2893, '@Zorvi yes please, somewhere with fado but not the tourist kind'],
      [
        zorvi,
        2892,
        'Look for places where the singers are neighbors, not a show: small rooms in **Alfama** and **Mouraria**, with *fado vadio* on the door. They don’t take many reservations, so get there before 8 pm and order slowly.',
      ],
      [ana, 190, 'Who’s bringing the good speaker?'],
      [ben, 186, 'Me. Chloe is banned after last time'],
      [chloe, 41, 'ONE song. I played it one time'],
      [chloe, 40, 'Ok maybe four'],
    ],
  },
  {
    name: 'Sunday Supper',
    image: 'supper',
    memberIds: [ana, ben, chloe],
    unreadCount: 1,
    messages: [
      [chloe, 1610, 'My place this Sunday. I’m thinking ramen'],
      [ana, 1604, 'Yes! Want me to bring the eggs?'],
      [chloe, 1602, '@Zorvi how do we get the eggs jammy and not hard'],
      [
        zorvi,
        1601,
        'Six and a half minutes, straight from the fridge into boiling water. Then:\n\n1. Into ice water for five minutes, so they stop cooking\n2. Peel them under water\n3. Leave them in soy sauce, mirin and a little water for **at least four hours**\n\nFor the three of you, make five. Somebody always wants a second one.',
      ],
      [ben, 1590, 'Somebody = me'],
      [ana, 300, 'Eggs are in the marinade. The kitchen smells amazing'],
      [chloe, 74, 'Doors open at 7, bring an appetite 🍜'],
    ],
  },
  {
    name: 'Apt 4B',
    image: 'flat',
    memberIds: [ana, ben],
    unreadCount: 1,
    messages: [
      [ben, 4400, 'The water heater guy is coming Thursday between 8 and 12'],
      [ana, 4391, 'I’m working from home Thursday, I can let him in'],
      [ben, 4390, 'You are a hero'],
      [ana, 1290, 'Hot water!!! It lives!'],
      [ben, 610, 'Also the plant in the hallway has a name now. Say hello to Gerald'],
    ],
  },
  {
    name: 'Run Club',
    image: 'run',
    memberIds: [ana, chloe],
    unreadCount: 0,
    messages: [
      [chloe, 5900, 'Park loop tomorrow at 7?'],
      [ana, 5893, '7:30 and I promise not to complain'],
      [chloe, 5890, 'Deal'],
      [ana, 4420, '3.2 miles and I only complained twice. Growth'],
      [chloe, 4411, 'Proud of you 🏃‍♀️'],
    ],
  },
  {
    name: 'Movie Night',
    image: 'film',
    memberIds: [ben, chloe],
    unreadCount: 1,
    messages: [
      [ben, 2710, 'Your turn to pick'],
      [chloe, 2701, 'Something where nobody dies'],
      [ben, 2700, 'That rules out my whole list'],
      [chloe, 820, 'Heist movie. Final offer'],
    ],
  },
]

/** Creates groups with conversations between the demo accounts, so that the app isn't empty. */
export function createDemoGroups(backend: Backend): void {
  const { groups, groupMessages, messaging, store } = backend
  const flags = store.collection<boolean>('readyGroups')
  if (flags.get('added')) return
  // Set before the work starts, so a failure halfway doesn't lead to a second set of groups on the
  // next call.
  flags.put('added', true)

  const conversations = demoGroups.map(({ name, image, memberIds, messages, unreadCount }) => {
    const [owner, ...members] = memberIds as [string, ...string[]]
    const group = groups.create(owner, name, { members, avatarUrl: `/files/ready/${image}.svg` })
    // orders is filled while posting: its entry at index i belongs to messages[i].
    return { group, memberIds, messages, unreadCount, orders: [] as number[] }
  })
  // Merges the conversations into one timeline, so that posts happen in the order of their times
  // across groups. Run Club's message from 4411 minutes ago goes before the one in Apt 4B from
  // 4400 minutes ago, which goes before Lisbon's first at 3130.
  const oldestFirst = conversations
    .flatMap((conversation) =>
      conversation.messages.map(([senderId, minutesAgo, content]) => ({
        conversation,
        senderId,
        minutesAgo,
        content,
      })),
    )
    .sort((a, b) => b.minutesAgo - a.minutesAgo)
  // Taken once, so that the gaps between messages are exactly those in the data.
  const now = Date.now()
  for (const { conversation, senderId, minutesAgo, content } of oldestFirst) {
    // Recognizes a mention at the very start of a text only.
    const mentionsAssistant = content.startsWith('@Zorvi')
    // Spreading false adds nothing, so the assistant's own messages carry no message_type, and
    // messages without a mention have no mention_users.
    const message = groupMessages.post(
      conversation.group,
      {
        content,
        sender_user: groupMessages.userIn(conversation.group, senderId),
        ...(senderId !== zorvi && {
          message_type: mentionsAssistant ? MessageType.atAssistant : MessageType.chat,
        }),
        ...(mentionsAssistant && { mention_users: [groupMessages.userIn(conversation.group, zorvi)] }),
      },
      now - minutesAgo * 60_000,
    )
    conversation.orders.push(message.order)
  }
  for (const { group, memberIds, messages, unreadCount, orders } of conversations) {
    for (const userId of memberIds) {
      // This is -1 for a member who wrote nothing; the other operand of Math.max then decides.
      const lastOwnIndex = messages.findLastIndex(([senderId]) => senderId === userId)
      // People have read at least up to their own last message. Lisbon in May has 13 messages and
      // 2 unread, which gives index 10. Ana last wrote at index 9, so she gets 10 and has two
      // unread messages; Chloe wrote the last one at index 12, so she has none. An unreadCount as
      // large as the number of messages would give -1 for a member who wrote nothing, and no order
      // to mark.
      const lastReadIndex = Math.max(lastOwnIndex, messages.length - 1 - unreadCount)
      messaging.mark(imUserId(userId), {
        groupId: group.imId,
        isPinned: false,
        readUpTo: orders[lastReadIndex]!,
      })
    }
  }
}
