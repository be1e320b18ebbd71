/*
 * Holds a fixed table of story data and runs no logic: the module builds one array when it loads,
 * and importers share that same array. Each entry joins the script of a story, typed by the
 * imported `Journey`, with the few fields that `Listed` adds. Within an entry the texts lean on
 * each other: `secret` is spoken by the companion and overturns or explains the `plea`, as in
 * `tidal-crown`, where the princess turns out to be the octopus, so edit the two together. Each
 * `things` pair puts the object first and the text about its use second; swapping them can still
 * type-check if both are plain strings.
 */
import type { Journey } from './journey'

/**
 * The intersection makes every entry satisfy `Journey` as well, so a missing script field or a
 * misspelt key in the array below fails at compile time. `id` is written by hand and not derived
 * from `name`: `winter-palace` is titled “Seven Winters”, so a title can change while the id
 * stays. Nothing in the type enforces unique ids, so check a new one against the list.
 * `isForAdults` is optional, and only `paper-moon` sets it; elsewhere it reads as `undefined`, so
 * test it for truthiness, since `=== false` would match no entry. Leaving it out of a new story
 * therefore means unmarked, without a compiler warning.
 */
type Listed = Journey & { id: string; name: string; intro: string; isForAdults?: boolean }

/** Short stories with a goal, for one evening. */
export const journeys: readonly Listed[] = [
  {
    id: 'glass-castle',
    name: 'The Castle Without Doors',
    intro: 'Every hundred years it lets somebody in. Nobody has ever found out how it chooses.',
    opening:
      'Dusk over the Ravenfels. Tonight, for the first time in a hundred years, there are lights behind the windows.',
    companion: 'Ilva',
    voice: 'girl',
    plea: 'My grandmother drew me a plan of it. She was never here, she only dreamt it. Will you come with me?',
    things: [
      ['the silver bell', 'You ring the bell, and a wall answers. Where it answers, it is hollow.'],
      [
        'a piece of chalk',
        'You draw a door with the chalk. It opens, a little offended, as if it had waited to be asked.',
      ],
    ],
    danger: 'In the long hall a suit of armour turns its head. Then all the others do, too.',
    secret: 'She did live here. She was the one who took out the doors. I’ve got one of them in my bag.',
    prize: 'the key that fits no lock yet',
  },
  {
    id: 'drowned-library',
    name: 'The Drowned Library',
    intro: 'Under the lake lies a library where books breathe. One of them is about you.',
    opening: 'Noon, and yet it is dark: sixty metres of green water are above you.',
    companion: 'Corin, the diver',
    voice: 'man',
    plea: 'Your name is in the catalogue. I’ve seen it. The book was lent out, and it came back wet. Let’s read it before somebody else does.',
    things: [
      [
        'a jar of fireflies',
        'The fireflies crowd to the shelf with the letter that you need. They seem to have read everything.',
      ],
      [
        'the reading glass',
        'Through the glass the blurred letters on the wall stand still: *Silence, please. It is asleep.*',
      ],
    ],
    danger: 'Something very large turns over between the shelves, and a wave of old paper comes towards you.',
    secret: 'I’ve read your book already. The last page is missing because I tore it out. It was sad.',
    prize: 'the book with your name, open at an empty page',
  },
  {
    id: 'night-express',
    name: 'Night Express 707',
    intro:
      'A train that is in no timetable. Eight passengers, seven tickets, and one of you got in by mistake.',
    opening: 'The train left at midnight. It is still midnight.',
    companion: 'Madame Oriol',
    voice: 'oldWoman',
    plea: 'The conductor comes through in ten minutes, and he counts us. One of us has no ticket. I fear, dear, that it’s you.',
    things: [
      [
        'a conductor’s cap',
        'You put on the cap, and people hand you their tickets. One of them thanks you for the lovely journey of 1911.',
      ],
      [
        'a cup of black tea',
        'The tea trembles in the cup a second before each tunnel. It is the only honest clock on board.',
      ],
    ],
    danger:
      'The conductor has no face under his cap, only a small round window, and landscape goes by behind it.',
    secret:
      'I have two tickets. I have always had two. I bought the second one for somebody who didn’t come.',
    prize: 'the emergency brake, with a ribbon around it',
  },
  {
    id: 'red-sands',
    name: 'The Caravan of Red Sands',
    intro: 'The well wanders at night. Who wants to drink has to know where it would like to be.',
    opening: 'The third day without water. The camels have stopped looking at you.',
    companion: 'Sefu',
    voice: 'man',
    plea: 'My father used to talk to the well. He called it by a name. I know only the first half of it.',
    things: [
      ['a blue scarf', 'The scarf blows east, though there is no wind at all. Wells like blue.'],
      ['an empty cup', 'You hold the cup to your ear. Somewhere in it, very far, it rains.'],
    ],
    danger:
      'The sand in front of you sinks, and goes on sinking, as if somebody had pulled a plug out of the desert.',
    secret: 'I know the whole name. It’s my own. I was afraid that it might call back.',
    prize: 'a well no wider than a plate, with a star in it',
  },
  {
    id: 'orbit-nine',
    name: 'Orbit Nine Is Calling',
    intro: 'The station has been empty for thirty years. Last night it ordered two cups of coffee.',
    opening: 'Docking at 03:12. Behind the hatch somebody has switched on the light for you.',
    companion: 'Juno, the pilot',
    voice: 'woman',
    plea: 'The computer says that the crew is on board. All nine. In good health. And I’ve been to their funerals.',
    things: [
      [
        'the old logbook',
        'The logbook has an entry for today. It says that you come in with the logbook in your hand.',
      ],
      [
        'a magnetic boot',
        'You only have one boot, but it knows the way. It pulls to the left at each crossing.',
      ],
    ],
    danger: 'All doors open at the same time, and from all of them you hear yourselves, a few seconds ago.',
    secret: 'I was the tenth. They sent me down to fetch coffee. I’m thirty years late.',
    prize: 'a red button labelled “Home”',
  },
  {
    id: 'whispering-wood',
    name: 'The Whispering Wood',
    intro: 'Its trees repeat what was said beneath them. One of them has heard a murder, or a proposal.',
    opening: 'Fog lies between the trunks, and in it there are voices, all of them polite.',
    companion: 'Hannes, the forester',
    voice: 'oldMan',
    plea: 'A tree back there has been saying my name since yesterday. In my wife’s voice. Please come along. I won’t go alone.',
    things: [
      [
        'a tuning fork',
        'You strike the fork, and the wood is silent for a heartbeat. Only one tree goes on talking.',
      ],
      ['a ball of red wool', 'The wool runs out behind you. When you look back, somebody is winding it up.'],
    ],
    danger: 'Your own voices come from the front now. They warn you about yourselves.',
    secret: 'She isn’t dead. She left me, and I told everybody that the wood had taken her.',
    prize: 'a small tree that has not heard anything yet',
  },
  {
    id: 'winter-palace',
    name: 'Seven Winters',
    intro:
      'In this valley it has been the same evening for seven years. Today somebody has lit a second candle.',
    opening: 'Snow falls upwards here, if one looks at it for long enough.',
    companion: 'Little Mika',
    voice: 'girl',
    plea: 'I’m eight. I’ve been eight for quite some time. If we put out the green light up there, I’ll have a birthday.',
    things: [
      ['a sledge with one runner', 'The sledge only turns right. It turns out that right is exactly right.'],
      [
        'a pot of honey',
        'The honey brings a bear. The bear knows a shortcut, and asks for nothing but the spoon.',
      ],
    ],
    danger: 'The green light comes down from the sky, and it has hands.',
    secret: 'I made the wish. I wished that mum’s last day here would never be over.',
    prize: 'a candle that burns green',
  },
  {
    id: 'rooftop-heist',
    name: 'The Moon Over Bank Street',
    intro: 'The plan is perfect. The safe is on the roof. And the moon is two hours early.',
    opening: 'Eleven storeys up. Below you the city pretends to sleep.',
    companion: 'Fingers Malone',
    voice: 'man',
    plea: 'We’re not stealing anything! We’re bringing something back. It’s much harder, believe me. No alarm is made for that.',
    things: [
      [
        'a bag of feathers',
        'Feathers float through the beams of the alarm without a sound. Now you can see each one of them.',
      ],
      ['a violin', 'You play four bars. The night watchman hums along, and forgets to turn round.'],
    ],
    danger: 'A skylight bursts, and in it stands another gang, with the very same bag.',
    secret: 'I’m the one who stole it, ages ago. From a kid. The kid runs the bank now.',
    prize: 'a teddy bear in a safe made for gold',
  },
  {
    id: 'last-ferry',
    name: 'The Last Ferry to Morrow',
    intro: 'It only sails when somebody on board has a reason not to arrive.',
    opening: 'The harbour lies behind you. There is no shore ahead, only a lighter kind of dark.',
    companion: 'The cook',
    voice: 'woman',
    plea: 'The captain has locked himself in, and the wheel is turning by itself. It’s turning politely, but still.',
    things: [
      ['a fog horn', 'You blow the horn. Something in the fog apologises, and makes way.'],
      [
        'the cook’s ladle',
        'With the ladle you knock at the engine. Three knocks come back, and then a fourth.',
      ],
    ],
    danger:
      'A wave rises in front of the bow and stays there, like somebody who has forgotten what they came for.',
    secret: 'There is no captain. There hasn’t been one since spring. I signed all those letters.',
    prize: 'the captain’s chair, still warm',
  },
  {
    id: 'mountain-signal',
    name: 'Signal From Peak Zero',
    intro: 'Someone up there sends the same three words every night. They are spoken in your language.',
    opening: 'Four thousand metres, last light. The tent of the first expedition still stands.',
    companion: 'Doctor Amara Lind',
    voice: 'woman',
    plea: '“Don’t come up.” That’s the message. Nobody says that without wanting somebody to come up.',
    things: [
      ['an ice axe with initials', 'The axe finds holds that somebody has cut for exactly this axe.'],
      ['the second radio', 'The second radio answers the first one before you have said anything.'],
    ],
    danger: 'The ridge is as wide as a book, and the wind wants to turn the page.',
    secret:
      'It’s my voice. I recorded it for a joke, twenty years ago. I was never up there to switch it on.',
    prize: 'a transmitter, and beside it a chair with a cushion',
  },
  {
    id: 'clockwork-city',
    name: 'The City That Ran Late',
    intro: 'At noon all clocks stop for one minute. In that minute somebody moves the houses.',
    opening: 'Five to twelve. The baker’s shop is on the wrong side of the street again.',
    companion: 'Pim, the lamplighter',
    voice: 'man',
    plea: 'I lost my front door on Tuesday. My dinner’s behind it. If we’re awake in the missing minute, we’ll catch them!',
    things: [
      ['an hourglass', 'The glass runs on when the clocks stop. As long as you look at it, so do you.'],
      ['a pair of roller skates', 'The streets slide away under you, and on skates that’s no bad thing.'],
    ],
    danger: 'The town hall comes round the corner, and it isn’t looking where it’s going.',
    secret: 'I asked them to move the houses. I wanted to live nearer to the girl from the post office.',
    prize: 'the great key that winds up the town',
  },
  {
    id: 'tidal-crown',
    name: 'The Crown Below the Tide',
    intro: 'For one hour each year the sea gives back a kingdom. It keeps count of its visitors.',
    opening: 'The water goes, and goes on going. Bells come out of it, green and dripping.',
    companion: 'Princess Nerys, or so she says',
    voice: 'girl',
    plea: 'My family is down there. They’re terribly old-fashioned. If I don’t have a crown by the next tide, I’ll have to marry an octopus.',
    things: [
      [
        'a handful of salt',
        'You throw the salt, and the guards count the grains. They have to. It’s in the constitution.',
      ],
      ['a seashell phone', 'The shell rings. It is for you: “Left at the anchor.” Then it hangs up.'],
    ],
    danger: 'The tide turns half an hour early. Someone must have told it about you.',
    secret: 'I’m no princess. I’m the octopus. I wanted to know what sort of people come.',
    prize: 'a crown of mother-of-pearl, too small for everybody',
  },
  {
    id: 'desert-radio',
    name: 'Radio Nowhere',
    intro: 'A station on an empty road plays the songs that you will love next year.',
    opening: 'Mile 212. The fuel is low, and the radio has just greeted you by name.',
    companion: 'Dusty',
    voice: 'oldMan',
    plea: 'The presenter says that somebody in this car won’t arrive. I only want to ask him which one of us he means.',
    things: [
      [
        'a mixtape',
        'You put in the tape, and the road changes with each song. During the slow one there’s a bridge where none was.',
      ],
      [
        'a road map of 1974',
        'On the old map there’s an exit that nobody has driven since. It is still there, and very pleased.',
      ],
    ],
    danger: 'Headlights come towards you. It is your own car, and you are both waving: go back!',
    secret:
      'I’ve driven this road eleven times. I always got out before the end. You’re the first one I’ve brought along.',
    prize: 'a microphone, and a red lamp: on air',
  },
  {
    id: 'greenhouse-9',
    name: 'Greenhouse 9',
    intro:
      'The plants have learnt to lie. Only the cactus still tells the truth, and it isn’t kind about it.',
    opening:
      'Thirty-four degrees behind the glass, and somebody has watered the plants. Nobody has had a key since May.',
    companion: 'Professor Okoro',
    voice: 'oldMan',
    plea: 'My orchid claims that I’ve been dead since last week. I feel fine. Could you ask the cactus? We aren’t on speaking terms.',
    things: [
      ['a watering can', 'One drop for each answer. The ferns would sell their mothers for two.'],
      [
        'a pair of secateurs',
        'You only have to show the secateurs. The ivy lets go of the door, and wishes you a nice day.',
      ],
    ],
    danger: 'The path has grown over behind you. It has been very quick, and it’s humming.',
    secret:
      'I did die a little. On Thursday, for ten minutes. The orchid brought me back, and now I owe her.',
    prize: 'a bud that opens for one person only',
  },
  {
    id: 'cave-choir',
    name: 'The Choir Under the Hill',
    intro: 'Every Sunday the village sings with a voice too many.',
    opening: 'The entrance is behind the altar. It is warm down there, and it smells of candles.',
    companion: 'Sister Agnes',
    voice: 'oldWoman',
    plea: 'It’s a lovely alto. We’d like to thank it, and to ask it to leave out the third verse. The third verse makes people vanish.',
    things: [
      ['a song book', 'You open the book, and the page that you need is the one that nobody has ever sung.'],
      ['a box of matches', 'Each match burns with a tone of its own. Together they’re nearly a chord.'],
    ],
    danger: 'The echo is faster than you are. It has begun with the third verse.',
    secret:
      'I’ve been singing the third verse at home. Softly. There was somebody I didn’t want to see again.',
    prize: 'a silence that one can carry in both hands',
  },
  {
    id: 'paper-moon',
    name: 'Murder at the Paper Moon',
    intro: 'The victim is playing the piano again, and would like to know who it was.',
    isForAdults: true,
    opening: 'One in the morning at the Paper Moon. The chalk outline on the floor has sat up.',
    companion: 'Inspector Vale',
    voice: 'man',
    plea: 'Four suspects, one of them the deceased. He’s helpful, but he keeps asking for whisky. You take the dancer, I’ll take the door.',
    things: [
      ['the broken pearl', 'The pearl rolls off by itself, across the parquet, and stops at a shoe.'],
      ['a glass of champagne', 'You raise the glass, and everybody raises theirs. Only one hand is shaking.'],
    ],
    danger:
      'The lights go out. When they come on again, there’s a second outline on the floor. It has your size.',
    secret: 'I was here that night, off duty. I was the one who switched off the light. For a proposal!',
    prize: 'a signed confession, and the name is still wet',
  },
  {
    id: 'storm-circus',
    name: 'The Circus That Came With the Storm',
    intro: 'Tickets cost one fear. You get it back at the exit, unless somebody else takes it.',
    opening: 'The tent stands where there was a lake this morning. It’s bigger inside than the weather.',
    companion: 'Bruno, the strong man',
    voice: 'man',
    plea: 'I’ve swapped my fear for somebody else’s by mistake. Now I’m afraid of buttons. I have a costume with forty buttons!',
    things: [
      ['a red nose', 'You put on the nose, and the lions are embarrassed, and let you pass.'],
      [
        'the tightrope walker’s umbrella',
        'You open the umbrella, and fall, but only very slowly, and in style.',
      ],
    ],
    danger: 'The ringmaster announces you. The hall is full, and every face in it is yours.',
    secret:
      'I wasn’t robbed. I gave my fear away. It was the only thing that kept me from leaving my wife a letter.',
    prize: 'a box full of fears, all neatly labelled',
  },
  {
    id: 'aurora-line',
    name: 'The Aurora Line',
    intro: 'A telephone box in the snow. The dead call at nine, and they want to be called back.',
    opening: 'Minus thirty. The telephone box is lit, and the receiver hangs down and is still swinging.',
    companion: 'Aila',
    voice: 'girl',
    plea: 'Grandfather is on the line each night, and he only talks about the weather. Today he asked for you.',
    things: [
      ['a warm coin', 'The coin falls, and the snow stops falling. You have three minutes.'],
      ['a reindeer bell', 'You ring the bell, and out there, in the white, a hundred others answer.'],
    ],
    danger: 'The green light in the sky bends down and listens in.',
    secret: 'I haven’t told him that he’s dead. I thought that he might hang up.',
    prize: 'a line that is free, for one single call',
  },
  {
    id: 'borrowed-castle',
    name: 'The Dragon’s Accountant',
    intro: 'One gold coin is missing. The dragon is very calm about it. That’s the problem.',
    opening: 'Gold up to the windows. On top of it, with reading glasses, lies the dragon.',
    companion: 'Wilf, the accountant',
    voice: 'man',
    plea: 'Four million and three coins. Yesterday it was four million and four. If it isn’t there by supper, supper is me.',
    things: [
      ['a magnifying glass', 'Under the glass one footprint shines. It has three toes, and it’s limping.'],
      [
        'a cheese sandwich',
        'The sandwich is gone within a second. From behind the throne comes a satisfied burp.',
      ],
    ],
    danger: 'The dragon clears his throat. Your eyebrows will grow again.',
    secret:
      'I took it. For my daughter’s tooth. The tooth fairy was short of money, and one thing led to another.',
    prize: 'the four million and fourth coin, with a tooth mark in it',
  },
  {
    id: 'midnight-market',
    name: 'The Midnight Market',
    intro: 'Here one pays with Tuesdays. A used memory is cheap, but look at it before you take it home.',
    opening: 'Between the twelfth stroke and the next day there is a market. It smells of oranges and rain.',
    companion: 'Yusra, at stall 13',
    voice: 'woman',
    plea: 'Somebody sold me a laugh that belongs to you. I’d give it back, but it has escaped. It can’t be far. Listen!',
    things: [
      [
        'a bag of lost buttons',
        'For a button everybody here tells you what they’ve seen. For two they tell the truth.',
      ],
      ['a paper lantern', 'In the light of the lantern all prices are visible, also those on the people.'],
    ],
    danger: 'The market warden stamps his stick. Whoever is still here at the last stroke is goods.',
    secret: 'I’m goods myself. Somebody left me here as a pledge, ages ago, and went to fetch change.',
    prize: 'a small warm laugh in a jar',
  },
]
