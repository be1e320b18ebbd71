import type { Story } from '../Story'

/** A night at a lighthouse. The items that the players take along, and whom they trust, decide who comes home. */
export const greyPoint: Story = {
  cast: {
    edda: { name: 'Edda, the keeper', face: 'face-edda.webp', voice: 'oldWoman' },
    tom: { name: 'Tom, on the radio', face: 'face-tom.webp', voice: 'man' },
  },
  chatCharacter: 'edda',
  lore: [
    {
      pattern: /halcyon|\bship\b|forty people/i,
      says: 'There was a Halcyon before this one. Sailors shouldn’t use a name twice. The sea has a good memory.',
    },
    {
      pattern: /\b(lamp|burner|lens|lighthouse|light)\b/i,
      says: 'Forty years, and not one night without it. I even lit it the evening my mother died. And now somebody has put it out.',
    },
    {
      pattern: /\b(police|phone|coast ?guard|call (for )?help)\b/i,
      says: 'The next boat comes on Thursday. Until then you’re the police, {player}.',
    },
    {
      pattern: /\b(storm|wind|rain|cold|weather|sea|waves?)\b/i,
      says: 'That isn’t a storm yet. That’s only the sea clearing its throat.',
    },
    { pattern: /\b(coat|yellow)\b/i, says: 'It’s yellow so they can find me. Nobody has had to yet.' },
    {
      pattern: /\b(old|age|alone|lonely)\b/i,
      says: 'Seventy-eight, and fifty of them alone up here. On the rock it counts double.',
    },
  ],
  scenes: {
    landing: {
      beats: [
        {
          chapter: {
            name: 'Chapter 1 · The Dark Lamp',
            opening: 'Grey Point, eleven at night. For the first time in forty years, its light is out.',
            background: 'dark-lamp.mp4',
            music: 'sea.mp3',
          },
        },
        'Your boat scrapes along the dock. Above you the tower is only a darker piece of the dark. Somebody has left the door open, and it bangs in the wind like a slow clock.',
        { sound: 'door.mp3' },
        'An old woman in a yellow coat sits on the lowest step, with her hands around a cup that has long gone cold.',
        {
          by: 'edda',
          says: 'So you’re who they sent? Good. The Halcyon passes at one o’clock. Forty people, and a captain who steers by my light. Somebody has taken the heart out of my lamp.',
        },
        'Two things in the hall could be useful: a **storm lantern**, half full, and a heavy **iron key** without a label. It’s a steep climb, and you’ll need one hand free. What do you take, {player}?',
      ],
      replies: [
        {
          text: 'Take the storm lantern',
          pattern: /lantern|lamp|light|both/i,
          nextScene: 'stairs',
          learn: 'lantern',
        },
        { text: 'Take the iron key', pattern: /key|iron/i, nextScene: 'stairs', learn: 'key' },
      ],
      offTopicTexts: [
        'Edda watches you over her cup. “Brave. Or slow. On this rock it comes to the same thing.” The lantern and the key are still on their hooks.',
        'The door bangs again. It is ten past eleven.',
      ],
    },
    stairs: {
      beats: [
        { invitation: 'portrait' },
        {
          knowing: 'lantern',
          tell: 'The lantern hisses and then burns. On the wet stairs it shows you what nobody was meant to see: **two** lines of footprints go up. Only one comes down.',
        },
        {
          knowing: 'key',
          tell: 'You climb in the dark, one hand on the wall. The key is cold and much too heavy for a door. On its shaft you feel letters: *H A L C Y O N*.',
        },
        'In the lamp room the wind comes in through a broken pane. Where the great lens should hold its burner there is a clean, empty ring. No splinters, nothing forced. Whoever did this knew how.',
        {
          by: 'tom',
          says: 'Grey Point, Grey Point, this is Halcyon. We can’t see you. Say something, please. Anything.',
        },
        'The radio on the wall crackles. Edda has come up behind you, and she shakes her head. “Don’t answer. Whoever took the burner is listening.”',
      ],
      replies: [
        {
          text: 'Answer the ship',
          pattern: /answer|radio|ship|speak|talk|tom|reply|call/i,
          nextScene: 'radio',
          learn: 'tom',
        },
        {
          text: 'Trust Edda and stay silent',
          pattern: /edda|silent|silence|quiet|trust|wait|listen/i,
          nextScene: 'silence',
          learn: 'edda',
        },
        {
          text: 'Ask Edda about the second set of footprints',
          pattern: /foot|footprint|print|second|track|step/i,
          nextScene: 'footprints',
          learn: 'brother',
          requires: 'lantern',
        },
      ],
      offTopicTexts: [
        'The wind swallows half of what you say. The radio crackles on, and a young voice counts the minutes.',
        'Far out, very small, you see a mast light. It is coming straight toward the rock.',
      ],
    },
    radio: {
      beats: [
        'You press the button. For a moment you hear only the sea.',
        {
          by: 'tom',
          says: 'Oh, thank God. I’m Tom, the first mate. The captain won’t turn without your light. He says a voice can lie. Is Edda there? Tell her … tell her I know about the cellar.',
        },
        'Edda has gone white. She turns and climbs down, faster than you would have thought, past the hall and farther down, to where the tower is rooted in the rock.',
      ],
      replies: [{ text: 'Follow her down', pattern: /follow|down|after|cellar|go/i, nextScene: 'cellar' }],
      offTopicTexts: ['Below you a second door slams shut.'],
    },
    silence: {
      beats: [
        'You take your hand off the radio. The young voice calls three more times, and then it stops. That is worse.',
        {
          by: 'edda',
          says: 'Thank you. Nobody has trusted me in a long time. Come. There’s a cellar that isn’t on any plan, and if my burner’s still on this rock, that’s where it is.',
        },
      ],
      replies: [{ text: 'Go down with her', pattern: /go|down|with|cellar|follow/i, nextScene: 'cellar' }],
      offTopicTexts: ['“Later,” says Edda. “Forty people, remember?”'],
    },
    footprints: {
      beats: [
        'You hold the lantern so that she has to look. Small boots, and large ones with a worn left heel.',
        {
          by: 'edda',
          says: 'You have good eyes. The large ones are my brother’s. Aron drowned on the first Halcyon, forty years ago tonight. So now you know why I didn’t call the police.',
        },
        'Somewhere below, deep in the rock, metal strikes metal. Once. Twice.',
      ],
      replies: [
        { text: 'Go down into the rock', pattern: /go|down|rock|cellar|follow|sound/i, nextScene: 'cellar' },
      ],
      offTopicTexts: ['The metal strikes again. It sounds like somebody at work.'],
    },
    cellar: {
      beats: [
        {
          chapter: {
            name: 'Chapter 2 · Below the Rock',
            opening:
              'A quarter past twelve. Under the tower there is a room that the sea has made, and somebody has furnished it.',
            background: 'below-the-rock.webp',
            music: 'deep.mp3',
          },
        },
        { invitation: 'friends' },
        'The stairs end at black water. There’s a bed on a ledge, a shelf of canned food, and a table with a lamp. The burner of Grey Point is on the table, taken apart and shining with fresh oil.',
        {
          knowing: 'brother',
          tell: 'Behind it sits an old man with a worn left heel. He looks at Edda, and not at you. “You kept my boots,” he says.',
        },
        {
          knowing: '!brother',
          tell: 'Behind it sits an old man whom the sea gave back long ago. Edda makes a sound that is not a word. “Aron,” she says at last. “My brother Aron.”',
        },
        { by: 'edda', says: 'Forty years. You let me light it for you every night, for forty years!' },
        'Forty years ago he put the lamp out, he says. He was paid for it, and the first Halcyon broke up on the rock. Tonight he only wanted to fix the burner before it failed. His hands shake too much to put it back together. There’s a **sea chest** with an iron lock beside him.',
        { picture: 'two-lamps.webp' },
        'It is half past twelve, {player}. What now?',
      ],
      replies: [
        {
          text: 'Open the chest with the key',
          pattern: /chest|key|open|lock/i,
          nextScene: 'chest',
          learn: 'flares',
          requires: 'key',
        },
        {
          text: 'Put the burner back together with Aron',
          pattern: /burner|together|mend|repair|help|aron|fix/i,
          nextScene: 'burner',
          learn: 'burner',
        },
        {
          text: 'Leave him, and light a fire on the cliff',
          pattern: /fire|cliff|leave|burn|beach|wood/i,
          nextScene: 'fire',
          learn: 'fire',
        },
      ],
      offTopicTexts: [
        'Aron listens with his head bent. “You’d better hate me quickly,” he says. “There isn’t much time for it.”',
        'The water on the stairs has risen by a step.',
      ],
    },
    chest: {
      beats: [
        { sound: 'door.mp3' },
        'The key turns as if it had been oiled yesterday. The papers of the first Halcyon are in the chest, with the names of all who were on board, and a dozen red **flares** in waxed cloth.',
        'Aron reads the names without looking at the list. He knows all of them.',
        {
          by: 'edda',
          says: 'A captain who sees red over Grey Point will turn away from it. If he sees it in time. Upstairs, all of us!',
        },
      ],
      replies: [
        { text: 'Run up to the gallery', pattern: /run|up|gallery|go|flare|climb/i, nextScene: 'halcyon' },
      ],
      offTopicTexts: ['“Up!” says Edda again, and she has the flares under her arm already.'],
    },
    burner: {
      beats: [
        'You hold what he can’t hold, and he tells you where it goes. Ring, wick, ring, glass. For as long as it takes to turn one small screw, nobody on this rock is angry.',
        {
          by: 'edda',
          says: 'Father’s hands. You always had Father’s hands. … Give it to me. I’ll carry it.',
        },
        'There are a hundred and forty steps to the lamp room, and there are a little over twenty minutes left.',
      ],
      replies: [
        { text: 'Carry it up together', pattern: /carry|up|together|run|go|climb/i, nextScene: 'halcyon' },
      ],
      offTopicTexts: ['The burner is heavier than it looks. Edda has reached the first landing.'],
    },
    fire: {
      beats: [
        'You take the bed, the shelf, and finally the table. Aron gives you his chair himself. Edda carries the oil. Nobody speaks.',
        {
          knowing: 'lantern',
          tell: 'On the cliff the wind blows out match after match. Then you remember the lantern, and you throw it. The fire rises like a living thing.',
        },
        {
          knowing: '!lantern',
          tell: 'On the cliff the wind blows out match after match. Then one catches, under your coat, and you have a small, smoking, stubborn fire.',
        },
      ],
      replies: [
        {
          text: 'Feed the fire and watch the sea',
          pattern: /feed|fire|watch|sea|wood|look/i,
          nextScene: 'halcyon',
        },
      ],
      offTopicTexts: ['The fire bends down under the wind, and gets up again.'],
    },
    halcyon: {
      beats: [
        {
          chapter: {
            name: 'Chapter 3 · The Halcyon',
            opening: 'Five to one. She is so near now that you can hear her engines through the storm.',
            background: 'the-halcyon.mp4',
            music: 'storm.mp3',
          },
        },
        {
          knowing: 'burner',
          tell: 'Edda sets the burner into its ring. It fits with a click that you feel in your teeth. She holds out the matches, to you or to Aron: she doesn’t look to see which of you takes them.',
        },
        {
          knowing: 'flares',
          tell: 'You stand on the gallery with the flares. Each of them burns for a minute. You have twelve.',
        },
        {
          knowing: 'fire',
          tell: 'Your fire is on the cliff, and not where the light should be. A captain who takes it for the lighthouse will steer two hundred yards too far east. Onto the teeth of the rock.',
        },
        {
          knowing: 'tom',
          tell: {
            by: 'tom',
            says: 'Grey Point? I’m still here. If you tell me where to steer, I’ll make him listen. I swear.',
          },
        },
        {
          knowing: 'edda',
          tell: 'The radio is silent. Nobody has spoken to the Halcyon tonight. Whatever you do now must be understood without a word.',
        },
        'One chance, {player}.',
      ],
      replies: [
        {
          text: 'Let Aron light the lamp',
          pattern: /aron|brother|lamp|match/i,
          nextScene: 'light',
          requires: 'burner',
        },
        {
          text: 'Light it yourself',
          pattern: /myself|yourself|i light|i do|light it/i,
          nextScene: 'ownLight',
          requires: 'burner',
        },
        {
          text: 'Fire all the flares at once',
          pattern: /all|once|every|flares/i,
          nextScene: 'red',
          requires: 'flares',
        },
        {
          text: 'Fire one flare a minute',
          pattern: /one|minute|slow|each/i,
          nextScene: 'redLine',
          requires: 'flares',
        },
        {
          text: 'Tell Tom to steer west',
          pattern: /tom|radio|west|tell|steer|call/i,
          nextScene: 'voice',
          requires: 'tom',
        },
        {
          text: 'Split up: the radio and the gallery',
          pattern: /split|both of us|each of us|divide/i,
          nextScene: 'manyHands',
          requires: 'company',
        },
        {
          text: 'Put the fire out again',
          pattern: /out|extinguish|stop|kill/i,
          nextScene: 'dark',
          requires: 'fire',
        },
        {
          text: 'Build a second fire in line with the first',
          pattern: /second|two|line|another|build/i,
          nextScene: 'twoFires',
          requires: 'fire',
        },
      ],
      offTopicTexts: ['The bow of the Halcyon rises out of a wave, high as a house. Now!', 'Now or never.'],
    },
    light: {
      beats: [
        { film: 'the-light.mp4', still: 'the-light.webp' },
        'Aron’s hand shakes, and Edda puts hers around it. Then there is daylight on the sea. The beam goes out over the water, finds the Halcyon, and takes her by the shoulder like a friend who says: not here.',
        'She turns. So near that you can see the faces at the rail.',
        {
          by: 'edda',
          says: 'He’ll have to tell the judge all of it. Tomorrow. Tonight he can stay and watch the light. It needs somebody who knows what it’s worth.',
        },
        '**Ending: Two keepers.** Forty people came home, and one more. Thank you for playing, {players}.',
      ],
    },
    ownLight: {
      beats: [
        { film: 'the-light.mp4', still: 'the-light.webp' },
        'The match burns, the wick takes it, and the great lens makes a sun of it. The Halcyon heels over, turns, and clears the rock by the length of a boat.',
        'When you look around, Aron is gone. His boots stand on the top step, side by side, and the small door to the sea is open. Edda closes it gently.',
        '**Ending: The keeper’s heir.** In spring a letter comes. In it are the key to the tower, and your name. Thank you for playing, {players}.',
      ],
    },
    red: {
      beats: [
        'Twelve red suns go up at once. For one minute there is no night, and everybody on the Halcyon sees the rock, the tower, and how near they are.',
        'It is enough. It is *just* enough. The outermost stone takes the paint off her side.',
        { film: 'the-light.mp4', still: 'the-light.webp' },
        '**Ending: One red minute.** The captain frames a splinter of the rock. The list of names goes to the families, forty years late. Thank you for playing, {players}.',
      ],
    },
    redLine: {
      beats: [
        'One flare. A minute of dark waves. Another one. On the bridge of the Halcyon somebody begins to count, and understands: that’s how a lighthouse speaks.',
        { film: 'the-light.mp4', still: 'the-light.webp' },
        'She passes at a safe distance, and she sounds her horn twelve times. Aron says a name for each one.',
        '**Ending: Twelve names.** You gave Grey Point a voice for twelve minutes. Thank you for playing, {players}.',
      ],
    },
    voice: {
      beats: [
        { by: 'tom', says: 'West of the rock. West! … Captain, with respect: move over.' },
        'You see her lights swing around. There is a long moment in which nothing is decided. Then she slides past, black and huge and whole.',
        { film: 'the-light.mp4', still: 'the-light.webp' },
        {
          by: 'tom',
          says: 'Grey Point, my grandfather was on the first one. I’d like to come by and see the light when it’s burning again. If I may.',
        },
        '**Ending: A voice that didn’t lie.** Thank you for playing, {players}.',
      ],
    },
    manyHands: {
      beats: [
        'Nobody decides it. One of you is on the stairs already, and another one has the radio in both hands.',
        'From above somebody shouts what they see, and from below somebody passes it on, calmly, as if there were all the time in the world: *ten degrees west, Halcyon. Now hold it. Hold it.*',
        {
          by: 'tom',
          says: 'There are two of you! I told him. A voice can lie, but two don’t lie in unison.',
        },
        { film: 'the-light.mp4', still: 'the-light.webp' },
        '**Ending: Many hands.** Only those who came here together have ever heard this. Thank you for playing, {players}.',
      ],
    },
    dark: {
      beats: [
        'You kick the fire apart. Better no light than a false one. The Halcyon loses what she was steering for, and her captain does what captains do when they know nothing at all: he stops.',
        'She drifts for an hour. At dawn she lies four hundred yards off the rock, and everybody on board is asleep, or praying.',
        { film: 'the-light.mp4', still: 'the-light.webp' },
        '**Ending: The honest dark.** Nobody will ever know how close it was. Only those who were there. Thank you for playing, {players}.',
      ],
    },
    twoFires: {
      beats: [
        'Two fires, one above the other. Every sailor learns it in the first year: keep them in line, and you’ll miss the rocks. You burn the door, the stair rail, and in the end the yellow coat.',
        { film: 'the-light.mp4', still: 'the-light.webp' },
        'The Halcyon comes in on your line as if on rails, and goes by. Somebody on deck takes off his cap.',
        '**Ending: Leading lights.** There are two small stars at Grey Point on the charts now. Thank you for playing, {players}.',
      ],
    },
  },
}
