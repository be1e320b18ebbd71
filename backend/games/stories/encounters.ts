/*
 * Holds the texts of the character stories as plain data, without any logic. Each record combines
 * what createEncounter needs for the scenes with a few fields that describe the story from
 * outside. The texts are written for fixed slots: the confession and the wish are spoken one right
 * after the other, and the wish has to leave room for coming along, for encouraging the character
 * to go alone and for leaving things as they are. Some background names appear in several records,
 * such as “city-night” for the detective and the chess player, so changing such an image affects
 * more than one story.
 */
import type { Encounter } from './createEncounter'

/**
 * The id and name are kept apart from Encounter because createEncounter takes them as separate
 * arguments. It reads neither intro nor isForAdults, so a whole record still fits as its third
 * argument. An id must be unique and usable as a file name, since “star-librarian” leads to
 * star-librarian.webp. A record without isForAdults leaves it undefined, which counts as false in
 * a condition. With isSilent the greeting, confession and wish are still beats of the character,
 * so the texts themselves have to mention the writing, as the singer's coasters do.
 */
type ListedEncounter = Encounter & { id: string; name: string; intro: string; isForAdults?: boolean }

/** Short stories about meeting a character. */
export const encounters: readonly ListedEncounter[] = [
  {
    id: 'old-captain',
    backgrounds: ['ship-night', 'ship-day'],
    name: 'Captain Brandt',
    voice: 'oldMan',
    intro: 'He hasn’t gone to sea in twenty years, and his boots are wet every morning.',
    opening: 'The last bench on the pier, just before the fog comes.',
    greeting: 'You’re sitting on my ship. … Don’t get up. She’s used to it.',
    oddity: 'There is seaweed on his shoulder. It is fresh.',
    confession:
      'I sail at night. In my sleep. And I always come to the same island, and somebody’s standing there, waving.',
    wish: 'I’d like to go there awake for once. But what if nobody’s waving then?',
    together:
      'You row, he steers. At dawn there’s a rock, a hut, and a woman with gray hair who lifts her arm as if it were the most natural thing in the world.',
    alone: 'At noon there’s a postcard in your mailbox. It’s wet. “She waved,” it says.',
  },
  {
    id: 'star-librarian',
    backgrounds: ['northernLights-sunset', 'northernLights-dusk'],
    name: 'Wren',
    voice: 'woman',
    intro: 'She lends out evenings that other people didn’t need. Please return them by sunrise.',
    opening: 'The smallest branch of the town library is open only when the moon is out.',
    greeting: 'Quiet, please. Not for the readers. For the books. They’ve had a day.',
    oddity: 'The shelf behind her has no books. It has jars, and in each of them it’s getting dark.',
    confession:
      'People leave their evenings lying around: on the sofa, in front of a screen. I collect them. I’ve never used one myself.',
    wish: 'There’s one with a summer party in it. I’d have to dance. I’m a librarian!',
    together:
      'She opens the jar, and there are lanterns, grass, an accordion. She steps on your foot four times, and on the fifth beat she’s dancing.',
    alone: 'She takes the jar home. The next day a note hangs on the door: “Closed. Still dancing.”',
  },
  {
    id: 'robot-gardener',
    backgrounds: ['plants-night', 'plants-morning'],
    name: 'Oskar, the gardener',
    voice: 'oldMan',
    intro: 'He’s been talking to his roses for forty years. Yesterday one of them answered.',
    opening: 'Behind the station there’s a garden that isn’t on any map, with a gate that’s always ajar.',
    greeting: 'Watch out for the third stone. It’s ticklish. Are you here for the roses, or for the gossip?',
    oddity: 'One of the roses turns to you. There is no wind.',
    confession: 'She asked me if I’m happy. What do you say to a rose? I said it looked like rain.',
    wish: 'I’d like to give her an honest answer. But I’d have to think about it first, and that’s the dangerous part.',
    together:
      'You sit in the grass until he has thought it all the way through. “Mostly,” he says to the rose, and it’s true, and she opens.',
    alone: 'On Sunday there’s a rose on your doorstep. The card says: “She says I cheated. I tried again.”',
  },
  {
    id: 'detective-lin',
    backgrounds: ['city-night', 'city-morning'],
    name: 'Detective Lin',
    voice: 'woman',
    intro: 'She solves every case but one: who is writing her diary?',
    opening: 'Office 4B, a green lamp, and a clock that is right twice a day.',
    greeting: 'You came by tram, you had soup, and there’s something you haven’t dared to ask me. Sit down.',
    oddity: 'There’s a diary on her desk, in her own handwriting. It’s open to tomorrow.',
    confession: 'It has been right for three weeks. For tomorrow it only says: “Finally told him.”',
    wish: 'There’s a man who brings me coffee every morning. I can tell you his shoe size. I can’t tell him good morning.',
    together:
      'You stand beside her at the coffee counter. “Ten and a half,” says the detective. It isn’t perfect. He laughs anyway.',
    alone:
      'She sends you a copy of the new page: “Told him. He’s known for two years. What kind of detective am I?”',
  },
  {
    id: 'lighthouse-girl',
    backgrounds: ['lighthouse-night', 'lighthouse-morning'],
    name: 'Isla',
    voice: 'girl',
    intro: 'She counts the ships for an insurance company. Today there was one that sank in 1890.',
    opening: 'A kite, a cliff, and a girl with binoculars who doesn’t turn around.',
    greeting:
      'Forty-one. Sorry, I’ll be with you in a minute. … Forty-two. You almost made me lose count, you know.',
    oddity:
      'Some of the ships in her notebook have a small star beside them. There are eleven stars this month.',
    confession:
      'The ones with stars aren’t there anymore. They sail past, they’re on time, and they say hello. I always say hello back.',
    wish: 'One of them has my great-grandfather on it. I’d like to signal to him. But what do you say after a hundred years?',
    together:
      'You hold the lamp, she works the shutter: *All well here.* For a long time nothing comes. Then, tiny, from the horizon: *Good.*',
    alone:
      'A week later her notebook is in your mail. Next to the last star it says: “He asked if I’m eating enough.”',
  },
  {
    id: 'midnight-tailor',
    backgrounds: ['street-night', 'street-morning'],
    name: 'Monsieur Faro',
    voice: 'oldMan',
    intro: 'His suits fit the person you’ll be next year.',
    opening: 'A cellar, three steps down. In the window there’s a jacket without a price.',
    greeting:
      'Arms up. Don’t breathe. Ah! You’re going to be braver. In the shoulders. I’ll leave some room.',
    oddity: 'He himself wears a jacket that is much too small for him.',
    confession:
      'I sewed it when I was twenty. It was meant for who I’d become. And then I became somebody else, and I was too polite to tell it.',
    wish: 'I’ve had the cloth for a new one for five years. One cut, and there’s no going back.',
    together:
      'You hold the cloth, and he closes his eyes and cuts. It turns out to be a coat, and it’s yellow. “Yellow!” he says. “Who would have thought?”',
    alone:
      'In spring a man in a yellow coat walks past you on the street. He bows, and he has plenty of room in the shoulders.',
  },
  {
    id: 'train-poet',
    backgrounds: ['train-night', 'train-day'],
    name: 'Mateo',
    voice: 'man',
    intro: 'He writes poems for strangers on trains. They come true by the next station.',
    opening: 'Car 5, window seat. The landscape is doing its best.',
    greeting:
      'May I? You look like somebody who needs eleven syllables. No charge. I just can’t promise it’ll be harmless.',
    oddity:
      'On his sleeve there’s a line that has been crossed out so often that there’s a hole in the cloth.',
    confession:
      'I once wrote that it would snow, for a girl who was sad in July. It snowed for three days. I never dared to write anything for myself.',
    wish: 'It’d only be one line. But what do you wish for, if it works?',
    together:
      'You write it together, word by word. “At the next stop, somebody gets on.” The train slows down. He combs his hair with his fingers.',
    alone: 'You find a slip of paper in your coat: “I wrote that I’d be fine. It took until Wednesday.”',
  },
  {
    id: 'ghost-landlady',
    backgrounds: ['forest-night', 'forest-morning'],
    name: 'Mrs. Pemberly',
    voice: 'oldWoman',
    intro: 'The rent is fair, breakfast is at eight, and she has been dead since 1962.',
    opening: 'A house with a room for rent, and tea that is still steaming.',
    greeting: 'Shoes off, dear. I don’t mind the dirt, but the carpet has feelings. One lump or two?',
    oddity: 'She pours the tea without touching the pot.',
    confession:
      'I stayed because of the house. Somebody has to listen when it creaks. But between you and me, I’ve never seen the sea.',
    wish: 'They say I’d fall apart beyond the garden gate. They say that about all of us. Nobody has ever tried.',
    together:
      'You take the 9:15, and she gets a seat of her own. By the sea she loses her hat, three wrinkles, and finally every worry. She doesn’t fall apart at all.',
    alone:
      'The house creaks in an unusually relaxed way. On the kitchen table there’s a jar with sand in it.',
  },
  {
    id: 'cloud-mechanic',
    backgrounds: ['mountains-night', 'mountains-morning'],
    name: 'Tove',
    voice: 'girl',
    intro: 'Clouds break, too. She’s the one they call.',
    opening: 'A ladder stands in a field. It isn’t leaning against anything.',
    greeting:
      'Pass me the soft hammer? No, the other one. This cloud’s dripping, and there’s a wedding down there at three.',
    oddity: 'Her toolbox is full of small weather. Something in it sneezes.',
    confession:
      'I can fix rain, and hail, and that thing with the wind. But there’s a cloud at home in my kitchen, and it just won’t leave.',
    wish: 'I think it’s mine. I think I’d have to cry. I don’t have a tool for that.',
    together:
      'You sit in her kitchen with two umbrellas. It rains for half an hour, warm and straight down. Then the sun comes in, and there’s a lot to mop up.',
    alone:
      'On Thursday the whole town has the same small, friendly rain. The forecast didn’t know anything about it.',
  },
  {
    id: 'chess-king',
    backgrounds: ['city-night', 'city-day'],
    name: 'Old Raschid',
    voice: 'oldMan',
    intro: 'He has never lost. Tonight he’d like to.',
    opening: 'The café is closing. One board is still set up.',
    greeting: 'White or black? It doesn’t matter. I’ve known how it ends since you hung up your coat.',
    oddity: 'Across from him there’s a second cup, full and cold. It’s there every evening.',
    confession:
      'I played with my brother every day. He never won. One evening he didn’t come, and I thought: he’s sulking. That was the evening I should have gotten up.',
    wish: 'I’d like to lose once. Properly. I don’t know how it’s done anymore.',
    together:
      'You play very badly, and he plays worse, with all his might. At half past two he lays down his king, and laughs until he has to hold on to the table.',
    alone:
      'The waiter tells you later: he set up both sides, and let the empty chair win. Then he drank the second cup.',
  },
  {
    id: 'moon-courier',
    backgrounds: ['street-sunset', 'street-morning'],
    name: 'Kaya',
    voice: 'girl',
    intro: 'Express delivery, by bicycle, to people who have moved away from themselves.',
    opening: 'A red bicycle stops an inch from your toes.',
    greeting: 'Sign here. No, not with your name. With what they called you when you were small.',
    oddity: 'The packages on her rack are breathing.',
    confession:
      'It’s always the same thing inside: what people wanted to be. Most of them refuse to take it. I’ve got a cellar full of pilots.',
    wish: 'There’s one with my name on it. I’ve been riding around with it for six years.',
    together:
      'You hold the string, she opens the paper. There’s a trumpet in it. She still knows one single note, and it’s magnificent.',
    alone:
      'At midnight, somewhere over the roofs, somebody is practicing the trumpet. Nobody complains for almost an hour.',
  },
  {
    id: 'honest-mirror',
    backgrounds: ['plants-night', 'plants-morning'],
    name: 'Silvio, the forger',
    voice: 'man',
    intro: 'His copies are better than the originals, and that hurts him.',
    isForAdults: true,
    opening: 'An attic that smells of turpentine. Eleven Mona Lisas are watching you.',
    greeting: 'Touch nothing. Three of them are real, and I’ve forgotten which ones.',
    oddity: 'One easel is turned to the wall, and there’s dust on it.',
    confession:
      'I can paint like anybody. Give me a name! But when I paint like myself, my hand asks: like who?',
    wish: 'It’s half finished. I’d only have to turn it around.',
    together:
      'You turn it around. It’s an ugly little picture of a kitchen, and it’s so true that neither of you says anything for a while.',
    alone:
      'In autumn a small gallery shows a kitchen. Below it, for the first time, there’s a name nobody knows.',
  },
  {
    id: 'winter-witch',
    backgrounds: ['northernLights-night', 'northernLights-dusk'],
    name: 'Grandmother Frost',
    voice: 'oldWoman',
    intro: 'She makes the frost flowers on your windows, and she’s running out of ideas.',
    opening: 'The hut has no chimney. It is colder inside than out, and much cozier.',
    greeting:
      'Come in, and leave the door open! I don’t want it to get warm. Do you know any flowers, child?',
    oddity: 'All her windows are bare. She has given everything away.',
    confession:
      'A thousand years of ferns. Ferns, ferns, ferns. People say: how pretty. Nobody has ever looked at them for long.',
    wish: 'Just once, I’d like to draw a summer. But I’ve never seen one. I’d melt.',
    together:
      'You describe, she draws: poppies, a wasp, the shadow of a tree. In the morning the whole village stands in front of its windows, and forgets to light the stoves.',
    alone:
      'In January there are sunflowers on your window. They’ve got a few too many leaves. They’re perfect.',
  },
  {
    id: 'space-cook',
    backgrounds: ['space-night', 'space-dusk'],
    name: 'Chef Ndidi',
    voice: 'woman',
    intro: 'She runs the only kitchen between Mars and the asteroids. The soup is floating.',
    opening: 'Galley of the freighter *Patience*, 250 million miles from the nearest onion.',
    greeting: 'Grab a ladle and catch your lunch! It went that way.',
    oddity: 'There’s a photograph above the stove. She has taped over half of it.',
    confession: 'My mother cooks better. She told me so when I left. So I went where nobody can compare us.',
    wish: 'She has sent a message. It’s nine months old. It’s probably a recipe. It’s probably a reproach.',
    together:
      'You press the button together. “Ndidi. I can’t get the soup right without you. How much pepper?” The chef floats quietly to the ceiling.',
    alone:
      'That evening there’s a soup that wasn’t on the menu. Nobody speaks until all the bowls are empty.',
  },
  {
    id: 'forest-doctor',
    backgrounds: ['forest-night', 'forest-morning'],
    name: 'Doctor Elm',
    voice: 'oldMan',
    intro: 'His patients are oaks. They’re in no hurry to get better.',
    opening: 'Between the roots of a very old tree somebody is kneeling with a stethoscope.',
    greeting: 'Shh. One beat every eleven minutes. You just missed one.',
    oddity: 'His own hand has a small green leaf between the fingers. It isn’t lying there. It’s growing.',
    confession: 'It started last spring. It doesn’t hurt. To be honest, I’m sleeping very well.',
    wish: 'The old ones say there’s a spot open on the hill, with a view. But I’ve got two tickets to the opera on Friday.',
    together:
      'You go to the opera with him. In the second act he rustles a little. On the way home he shows you the hill, and says: “Not yet. But soon. You’ll visit me, won’t you?”',
    alone: 'On the hill stands a young tree, with an opera program in its branches.',
  },
  {
    id: 'time-waitress',
    backgrounds: ['road-night', 'road-morning'],
    name: 'Dolores',
    voice: 'woman',
    intro: 'At her diner it’s always 1959. The pie is fresh, and so is she.',
    opening: 'A neon sign in the desert: OPEN. It has been flickering for sixty years.',
    greeting: 'Sit anywhere, sugar. Not there. That’s where somebody will sit in 1987.',
    oddity: 'There’s a telephone on her counter that would fit in a pocket. She uses it as a coaster.',
    confession:
      'I know what year it is out there. Folks leave things behind. I just never liked where the story was going.',
    wish: 'There’s a fella who comes in every ten years. He gets older, and I get him coffee. This time he asked me to come along.',
    together:
      'You hold the door. One step, and the wind of all those years is in her hair. “Huh,” says Dolores. “Smells the same.”',
    alone: 'The sign is dark for the first time. There’s a note on the door: “Gone to see how it ends.”',
  },
  {
    id: 'shy-dragon',
    backgrounds: ['cave-night', 'cave-dusk'],
    name: 'Ember',
    voice: 'girl',
    intro: 'She says she’s a poet. The burnt notebooks say so, too.',
    opening: 'A cave with a doormat. The doormat says MAYBE.',
    greeting:
      'Oh! A person. I’ve practiced this. “Good evening.” Was that right? You’re still standing, so it was right.',
    oddity: 'Whenever she gets excited, a small flame comes out, and there’s one less poem in the world.',
    confession: 'There’s a reading in the village tonight. I put my name on the list. I wrote “E. Smith.”',
    wish: 'What if I sneeze? It’s a wooden hall.',
    together:
      'You stand beside her with a bucket. She reads four lines about the color of smoke. Then it’s quiet, and then it isn’t quiet at all.',
    alone:
      'The hall is still standing. On the wall there’s a small black spot with a frame around it: “E. Smith, first reading.”',
  },
  {
    id: 'dream-postman',
    backgrounds: ['city-sunset', 'city-morning'],
    name: 'Mr. Quill',
    voice: 'man',
    intro: 'He delivers the dreams. You’ve been getting somebody else’s for years.',
    opening: 'Four in the morning, and somebody is pushing something soft through your mail slot.',
    greeting:
      'Ah. Awake. That’s awkward. In forty years nobody has ever been awake. Could you pretend to be asleep?',
    oddity: 'His bag is empty except for one envelope. The address on it is his own.',
    confession:
      'Mailmen don’t dream. We’re on duty then. This one has been coming back to me since I started.',
    wish: 'I’d only have to lie down. But who’d take my route?',
    together:
      'You take the bag for an hour. Mrs. Adler gets the sea, the baker gets to fly. When you come back, he’s asleep on your steps, and he’s smiling.',
    alone:
      'The next night nobody in town dreams of anything. Everybody wakes up well rested, and somehow nobody minds.',
  },
  {
    id: 'silent-singer',
    backgrounds: ['ship-night', 'ship-morning'],
    name: 'Amália',
    voice: 'woman',
    isSilent: true,
    intro: 'She left her voice with the sea as a deposit. She has never asked for it back.',
    opening: 'A bar by the harbor with a stage, and a microphone that nobody uses.',
    greeting: '(She writes it on a coaster.) I’ll have a port, and you’ll have a secret. Who goes first?',
    oddity: 'When she laughs, you hear a wave, quite close.',
    confession:
      '(The second coaster.) I wanted my son to come home from out there. He did. He’s a dentist now. It was worth it. Mostly.',
    wish: '(The third one, in tiny letters.) Tonight the tide’s so low that you could just walk out and get it.',
    together:
      'You walk out over the wet sand, a long way. She bends down to a puddle the way you’d bend down to a child. The first note is rough. The second one wakes up the harbor.',
    alone:
      'The bar has its windows open. People stop outside with their groceries, and nobody wants to leave.',
  },
  {
    id: 'painted-cat-lady',
    backgrounds: ['castle-night', 'castle-morning'],
    name: 'Madame Irina',
    voice: 'oldWoman',
    intro: 'She reads the future in cats. The cats don’t agree.',
    opening: 'A painted wagon, a velvet curtain, and fourteen pairs of eyes.',
    greeting:
      'Sit. Let them smell you. Boris says you’ll be rich. Olga says you’ll sneeze. Olga’s better at this.',
    oddity: 'The smallest cat sits on her shoulder and looks in the opposite direction, always.',
    confession:
      'That’s Anton. He only sees the past. I don’t ask him. I was in the ballet, once, and there was a fall.',
    wish: 'He wants to show me something. I can feel it. He’s purring in three-four time.',
    together:
      'You hold her hand, and Anton puts his forehead against hers. “Oh,” she says. “I didn’t fall. I jumped!” Then she shows you how, between the cats.',
    alone: 'A pair of worn shoes, freshly laced, lies beside the wagon.',
  },
]
