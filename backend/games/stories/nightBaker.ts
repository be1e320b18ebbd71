import type { Story } from '../Story'

/** An evening with a baker who has a reason to be kind. The ending depends on how honest the players are. */
export const nightBaker: Story = {
  cast: { noor: { name: 'Noor', face: 'night-baker.webp', voice: 'woman' } },
  chatCharacter: 'noor',
  lore: [
    {
      pattern: /\b(cat|kitty)\b/i,
      says: 'She’s called Semolina. She came with the shop, or the shop came with her. We’ve never cleared that up.',
    },
    {
      pattern: /\b(recipe|flour|salt|cardamom|sourdough)\b/i,
      says: 'Flour, water, salt, and whatever you’d rather not think about. It has to rest all night. So do most things.',
    },
    {
      pattern: /\b(sleep|tired|awake|night)\b/i,
      says: 'I sleep when everybody else is awake. That way nobody misses me, and I’ve got the oven to myself.',
    },
    {
      pattern: /\b(rain|wet|cold|coffee|tea|hungry)\b/i,
      says: 'There’s tea on the stove. It’s too strong, and it’s the only thing here that won’t remind you of anything.',
    },
    {
      pattern: /\b(price|pay|money|cost)\b/i,
      says: 'People pay what the memory was worth. One man left me his watch. Another one asked for change.',
    },
  ],
  scenes: {
    door: {
      beats: [
        {
          chapter: {
            name: 'Chapter 1 · Flour',
            opening:
              'Three in the morning, Lindengasse 9. The only lit window on the street smells of cardamom.',
            background: 'night-baker.webp',
            music: 'lamplight.mp3',
          },
        },
        { sound: 'door.mp3' },
        {
          by: 'noor',
          says: 'We’re closed. … You’re soaked to the bone. All right, we’re a little bit open. Sit there, between the oven and the cat.',
        },
        'Seven round loaves lie on the table. On each of them she has scratched a name into the flour. She turns the seventh one around quickly, but not quickly enough, {player}: there is no name on it.',
        {
          by: 'noor',
          says: 'My bread is a bit special. Whoever eats it remembers something they’d lost. One slice, one memory. People cry on my floor, and then they tip well. Would you like one? Or would you rather earn your place by the oven?',
        },
      ],
      replies: [
        {
          text: 'Taste a slice',
          pattern: /taste|eat|slice|try|bread|yes|bite/i,
          nextScene: 'slice',
          learn: 'tasted',
        },
        {
          text: 'Roll up my sleeves and knead',
          pattern: /knead|help|work|sleeve|dough/i,
          nextScene: 'knead',
          learn: 'worked',
        },
        {
          text: 'Ask who the seventh loaf is for',
          pattern: /seven|who|name|loaf/i,
          nextScene: 'seventh',
          learn: 'asked',
        },
      ],
      offTopicTexts: [
        'Noor tilts her head and listens as if you were telling her a recipe. “Hm,” she says. “That needs a pinch of salt.” The rain grows louder. The loaves are waiting.',
        'The cat moves over an inch, which is an honor.',
      ],
    },
    slice: {
      beats: [
        'It is warm and a little sour. And then you are six years old, and somebody whose face you had lost lifts you up to a window, and outside it is snowing for the first time in the world.',
        { by: 'noor', says: 'Snow, was it? I can always tell. People look up.' },
        'She doesn’t take any of it herself. Not even a crumb from the knife. When you hold out the bread to her, she puts her hands behind her back.',
      ],
      replies: [
        {
          text: 'Ask what she is afraid to remember',
          pattern: /afraid|fear|remember|why|what/i,
          nextScene: 'tram',
          learn: 'honest',
        },
        { text: 'Say nothing, and eat up', pattern: /nothing|silent|quiet|eat|thank/i, nextScene: 'tram' },
      ],
      offTopicTexts: [
        '“You’re dropping crumbs,” says Noor softly. The clock over the oven shows half past three.',
      ],
    },
    knead: {
      beats: [
        {
          by: 'noor',
          says: 'Not like that. You’re punishing it. Push it away as if you wanted it to come back.',
        },
        'So you do. For a while there is only the rain, two pairs of hands, and the cat, who thinks she is in charge.',
        { by: 'noor', says: 'My sister used to stand there. Where you are. She had your bad technique.' },
        '*Used to.* She says it lightly, the way you step over a loose stair.',
      ],
      replies: [
        {
          text: 'Ask about her sister',
          pattern: /sister|ask|who|where|about/i,
          nextScene: 'tram',
          learn: 'honest',
        },
        {
          text: 'Go on kneading beside her',
          pattern: /knead|go on|continue|beside|work|silent/i,
          nextScene: 'tram',
        },
      ],
      offTopicTexts: ['“Fold it,” says Noor. “Talk later, fold now.”'],
    },
    seventh: {
      beats: [
        'She looks at you for a long time. There is flour on her eyelashes.',
        {
          by: 'noor',
          says: 'Nobody has asked that in eleven years. They all look at their own names. … It’s for Samira. My sister. She takes the last tram. One of these nights she will.',
        },
        'The flour in the scratched circle is smooth, as if a name had been written there every night, and wiped away every morning.',
      ],
      replies: [
        {
          text: 'Ask what happened between them',
          pattern: /what|happen|between|why|ask/i,
          nextScene: 'tram',
          learn: 'honest',
        },
        {
          text: 'Promise to wait for the tram with her',
          pattern: /wait|promise|tram|stay|with/i,
          nextScene: 'tram',
          learn: 'worked',
        },
      ],
      offTopicTexts: ['“The tram comes at four,” says Noor. “Every night. With nobody in it.”'],
    },
    tram: {
      beats: [
        {
          chapter: {
            name: 'Chapter 2 · The Seventh Loaf',
            opening: 'Ten to four. The rain has stopped, and the rails in front of the shop are shining.',
            background: 'night-tram.webp',
            music: 'rails.mp3',
          },
        },
        { invitation: 'portrait' },
        {
          knowing: 'honest',
          tell: {
            by: 'noor',
            says: 'We fought about this shop. I said something that can’t be unsaid, and she walked out to the tram. And I don’t even know what it was anymore! I’ve forgotten the very words. One slice would tell me. That’s why I don’t eat it.',
          },
        },
        {
          knowing: '!honest',
          tell: {
            by: 'noor',
            says: 'I’m glad you’re somebody who doesn’t ask. People who ask always want to fix something.',
          },
        },
        'Far away a bell rings. At the end of the street a single yellow light comes around the corner, slowly, as if it had all the time in the world.',
        { picture: 'night-tram.webp' },
        'It will stop for half a minute. Noor has the seventh loaf in her hands, and she isn’t moving, {player}.',
      ],
      replies: [
        {
          text: 'Break the loaf and give her a piece',
          pattern: /break|piece|give|eat|half/i,
          nextScene: 'words',
          learn: 'remembers',
        },
        {
          text: 'Take her hand and run to the tram',
          pattern: /run|hand|tram|go|stop/i,
          nextScene: 'platform',
        },
        {
          text: 'Write Samira’s name in the flour',
          pattern: /write|name|flour|samira/i,
          nextScene: 'name',
          learn: 'named',
        },
      ],
      offTopicTexts: [
        'The bell rings again. It is near enough now to make the cups tremble.',
        'The yellow light falls into the shop.',
      ],
    },
    words: {
      beats: [
        'She holds the piece the way you’d hold a bird. Then she closes her eyes, and eats.',
        'You see her look up. Not at snow. At somebody standing in a doorway with a suitcase.',
        {
          by: 'noor',
          says: 'I said: “Then go. I won’t wait for you.” … That’s all. All these years I thought it was something terrible. And it was only a lie!',
        },
      ],
      replies: [
        { text: 'Then tell her so. Go!', pattern: /tell|go|run|tram|now|call/i, nextScene: 'platform' },
      ],
      offTopicTexts: ['Outside, the brakes of the tram begin to sing.'],
    },
    name: {
      beats: [
        'Your finger shakes a little. S, A, M. At the I she takes your hand and finishes it herself. This time she doesn’t wipe it away.',
        { by: 'noor', says: 'There. It looks so small. I’ve been afraid of six letters.' },
      ],
      replies: [
        { text: 'Carry it out to the tram', pattern: /carry|out|tram|go|bring|run/i, nextScene: 'platform' },
      ],
      offTopicTexts: ['The cat is already at the door.'],
    },
    platform: {
      beats: [
        {
          chapter: {
            name: 'Chapter 3 · The Last Tram',
            opening: 'Four o’clock. The doors open, and warm light lies on the wet stones.',
            background: 'dawn-street.webp',
            music: 'lamplight.mp3',
          },
        },
        'The tram is empty, as it is every night. Only the driver sits there, in a coat that is too large, with her cap low over her face. She looks straight ahead. She has been looking straight ahead here for eleven years.',
        'Noor has seen it, too. You can hear it in her breath. **The driver.** It was never a passenger.',
        'Twenty seconds, {player}. Somebody has to say something.',
      ],
      replies: [
        { text: '“She waited. Every night.”', pattern: /wait|every night|she/i, nextScene: 'together' },
        {
          text: 'Let Noor speak for herself',
          pattern: /noor|herself|speak|let|step back/i,
          nextScene: 'ownWords',
          requires: 'remembers',
        },
        { text: 'Hand the loaf through the door', pattern: /loaf|hand|bread|door|give/i, nextScene: 'bread' },
        { text: 'Ring the bell so she has to look', pattern: /ring|bell|look|shout/i, nextScene: 'bell' },
      ],
      offTopicTexts: ['Ten seconds. The driver’s hand lies on the lever.', 'The doors begin to close.'],
    },
    together: {
      beats: [
        'The cap comes up. They have the same eyes. “I know,” says the driver. “I drive past every night. Why do you think I asked for this line?”',
        { film: 'last-tram.mp4', still: 'dawn-street.webp' },
        { by: 'noor', says: 'You’re late. … Your bread is getting cold.' },
        '**Ending: The end of the line.** The four o’clock tram stood on Lindengasse until sunrise, and nobody complained. Thank you for playing, {players}.',
      ],
    },
    ownWords: {
      beats: [
        {
          by: 'noor',
          says: 'I said I wouldn’t wait. I lied, Samira. I’ve been lying for eleven years, with the oven on.',
        },
        { film: 'last-tram.mp4', still: 'dawn-street.webp' },
        'The driver takes off her cap, then the coat, and last of all the brake key. She puts it into your hand, {player}. “Can you drive a tram?” You can’t. It doesn’t matter.',
        '**Ending: The very words.** Since then the shop has two names over its door. Thank you for playing, {players}.',
      ],
    },
    bread: {
      beats: [
        'The driver takes the loaf without a word. She smells it. Then the doors close, and the tram rolls off, and Noor stands there with empty hands.',
        { film: 'last-tram.mp4', still: 'dawn-street.webp' },
        {
          knowing: 'named',
          tell: 'The next night the tram stops again. There’s a folded cloth on the driver’s seat, and somebody has written in the flour on it: *NOOR*.',
        },
        {
          knowing: '!named',
          tell: 'The next night the tram stops again. “Too much cardamom,” says the driver. It is the first thing she has said to her sister in eleven years.',
        },
        '**Ending: One slice, one memory.** Some things need a second night. Thank you for playing, {players}.',
      ],
    },
    bell: {
      beats: [
        'You pull the cord. The bell rings through the whole sleeping street; windows light up, a dog barks, the cat takes offense. And the driver begins to laugh. She laughs just like Noor.',
        { film: 'last-tram.mp4', still: 'dawn-street.webp' },
        { by: 'noor', says: 'She rang it, too. When she left. I’d forgotten that she rang it!' },
        '**Ending: The whole street awake.** There was bread for everybody. Thank you for playing, {players}.',
      ],
    },
  },
}
