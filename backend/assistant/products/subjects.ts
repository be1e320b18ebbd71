import { speechIn } from '../languages/speech'
import type { SceneName } from '../pictures/scenes'

/** What the assistant knows to say about a field. `{topic}` is what was asked for. */
export interface Subject {
  about: RegExp
  /** What its pictures show; the first is the cover. */
  scenes: SceneName[]
  lead: string[]
  findings: string[]
  sections: Section[]
  options: { head: string[]; rows: string[][] }
  /** Parts of a hundred. */
  shares: { question: string; answers: [string, number][] }
  steps: [when: string, what: string][]
  sources: Source[]
}

export interface Section {
  heading: string
  text: string
  caption: string
}

export interface Source {
  title: string
  site: string
  quote: string
}

export const subjects: Subject[] = [
  {
    about:
      /\b(?:birthday|part(?:y|ies)\b|wedding|anniversary|christmas|halloween|celebrat|gifts?\b|presents?\b|farewell|graduation|surprise)/i,
    scenes: ['forms', 'table', 'city', 'plants', 'coast'],
    lead: [
      'Nobody remembers the decoration. People remember that somebody thought of them. So we looked at {topic} from the side of the one who is celebrated.',
      'The best celebrations are small, well timed and a little bit wrong. Here is what makes {topic} a day that people still talk about.',
    ],
    findings: [
      '**One surprise** is enough; the second one makes people nervous',
      'A present that takes **time together** beats one that takes up room',
      'Invite for a fixed end as well: the best evenings stop before they are over',
      'Everybody brings something, and nobody has to do it all',
    ],
    sections: [
      {
        heading: 'Who it is for',
        text: 'Write down three things that this person never gets tired of. The plan is in that list, whether it is dancing, dumplings or going to bed at ten.\n\nShy people love a table for six. Loud ones love a reason to make a speech.',
        caption: 'Made for one person, enjoyed by all.',
      },
      {
        heading: 'The hour that matters',
        text: 'Every celebration has one moment that people photograph: the cake, the toast, the door that opens. Plan that one properly, and let the rest happen.\n\nTell two people what will happen and when. Three are a rumour.',
        caption: 'The moment just before the candles.',
      },
      {
        heading: 'Food, music, light',
        text: 'Warm food on small plates, music that lets people talk, and half of the lamps. It costs little and changes everything.\n\nAsk one friend for the first hour of music and another for the last. They will argue, and it will be good.',
        caption: 'Half of the lamps are enough.',
      },
      {
        heading: 'The present',
        text: 'Collect from everybody and buy one good thing, or give a date: a cooking class, a day by the sea, tickets for two. Put it on paper, so that there is something to unwrap.\n\nA card in which each of you writes one sentence will be kept longest.',
        caption: 'Something to unwrap, something to look forward to.',
      },
    ],
    options: {
      head: ['', 'For', 'Cost each', 'Work', 'Mood'],
      rows: [
        ['**Picnic**', '6–20', '8 €', 'little', 'easy, needs a plan for rain'],
        ['**Dinner at home**', '4–10', '12 €', 'some', 'close and long'],
        ['**A place in town**', '8–30', '30 €', 'little', 'somebody else washes up'],
        ['**A day out**', '3–8', '40 €', 'some', 'the photos will be good'],
      ],
    },
    shares: {
      question: 'What people say was the best part',
      answers: [
        ['Who came', 46],
        ['The surprise', 24],
        ['Food and cake', 19],
        ['The present', 11],
      ],
    },
    steps: [
      ['Now', 'Choose the date, and one person who knows everything'],
      ['Two weeks before', 'Invite, and ask who brings what'],
      ['The day before', 'Cake, music, candles, and a charged phone'],
      ['On the day', 'Be there an hour early, and sit down before the guests come'],
    ],
    sources: [
      {
        title: 'In praise of the small party',
        site: 'Table Quarterly',
        quote: 'Eight people is a conversation. Eighteen is a queue.',
      },
      {
        title: 'Presents that take time',
        site: 'Monday Papers',
        quote: 'I have forgotten the scarf. I still make the soup we learned that day.',
      },
      {
        title: 'How to end an evening',
        site: 'Second Thoughts',
        quote: 'Send them home while they would rather stay.',
      },
    ],
  },
  {
    about:
      /\b(?:(?<!to )train|travel|trip|holiday|vacation|city|cities|weekend|flight|hotel|island|beach|sea\b|summer|tour|lisbon|paris|japan|norway|northern lights|lighthouse)/i,
    scenes: ['train', 'coast', 'city', 'northernLights', 'mountains'],
    lead: [
      'The best journeys begin before the bags are packed. For {topic}, three choices decide nearly everything: **when** you go, **how slowly** you move and **what you leave out**.',
      'Ask ten people about {topic} and you get ten routes. Ask what they remember a year later, and the answers become surprisingly alike.',
    ],
    findings: [
      'The weeks **just before and after** the high season give almost the same weather for clearly less money',
      'One place fewer makes the whole trip better: every move costs half a day',
      'Book what can sell out, **leave the evenings open**',
      'The slow connection is often the most beautiful one, and now and then the faster one too, from door to door',
    ],
    sections: [
      {
        heading: 'When to go',
        text: 'Late spring and early autumn win almost every comparison. Days are long, beds are free and people have time to talk. If you are tied to the school holidays, travel against the stream: arrive on a Tuesday, see the famous places before nine, and keep the middle of the day for shade, water and a long lunch.\n\nCheck one thing before you fix the date: local festivals. They can make a trip, or triple its price.',
        caption: 'The first light is the quietest hour of any famous view.',
      },
      {
        heading: 'The way is half of it',
        text: 'A seat by the window turns hours of transport into part of the holiday. For distances of up to a night, the train is hard to beat: no early taxi, no queue, and you wake up in the middle of things.\n\nSit on the side of the water if there is any. Bring something to eat that does not smell, and something to share.',
        caption: 'Dinner on board, breakfast in another country.',
      },
      {
        heading: 'Where to stay',
        text: 'Choose the street, not the stars. Ten minutes on foot from the centre is the sweet spot: you hear the place in the morning but sleep at night. Read the newest three reviews and the worst three; skip all others.\n\nFor groups, one flat with a large table beats four hotel rooms. The best evenings happen around it.',
        caption: 'Ten minutes from the centre the evenings belong to the neighbours.',
      },
      {
        heading: 'What to leave out',
        text: 'Make the list of everything you want to see. Then cross out every third line. What remains gets the time that it deserves, and what you crossed out is a reason to come back.\n\nA good day has **one** fixed point. Everything else may happen or not.',
        caption: 'Nothing planned, nothing missed.',
      },
    ],
    options: {
      head: ['', 'Time', 'Cost', 'Calm', 'Best for'],
      rows: [
        ['**Night train**', '10–14 h', '€€', '★★★★★', 'arriving rested in the centre'],
        ['**Flight**', '5–7 h door to door', '€–€€€', '★★☆☆☆', 'long distances, short holidays'],
        ['**Car**', 'as you like', '€€', '★★★☆☆', 'small places and large families'],
        ['**Ferry**', 'a day', '€€', '★★★★☆', 'those who like the way itself'],
      ],
    },
    shares: {
      question: 'What people remember a year later',
      answers: [
        ['The company', 41],
        ['One special evening', 27],
        ['Food', 18],
        ['Famous sights', 14],
      ],
    },
    steps: [
      ['Today', 'Agree on the week and on a budget that everybody can say out loud'],
      ['This week', 'Book the way there and the first two nights'],
      ['A month before', 'Reserve the one thing that sells out'],
      ['The day before', 'Download maps and tickets, pack half, sleep'],
    ],
    sources: [
      {
        title: 'The case for the shoulder season',
        site: 'Slow Travel Review',
        quote: 'The same coast, a third of the people, and the waiter has time to tell you about his mother.',
      },
      {
        title: 'Why night trains are back',
        site: 'Rail & Window',
        quote: 'Nobody books a sleeper to save time. Everybody finds out that they did.',
      },
      {
        title: 'What travellers remember',
        site: 'Journal of Small Journeys',
        quote: 'Sights are forgotten in the order in which they were ticked off.',
      },
    ],
  },
  {
    about:
      /\b(?:food|cook|dinner|lunch|breakfast|recipe|eat(?:ing)?\b|restaurant|coffee|tea\b|bread|pasta|pizza|cake|wine|supper|kitchen|vegan|cheese)/i,
    scenes: ['table', 'plants', 'coast', 'table', 'city'],
    lead: [
      'Good food is mostly good timing. We looked at {topic} from the side of the guests: what do people praise, what do they leave on the plate, and what lets the cook sit down with them?',
      'There are thousands of opinions about {topic} and only a handful of rules that all good cooks share. This report is about the handful.',
    ],
    findings: [
      '**Salt, acid and heat** explain most of the difference between fine and wonderful',
      'Guests remember the first bite and the last one: spend your effort there',
      'Two things made well beat five things made in time',
      'Nearly everything that tastes of patience can be prepared **the day before**',
    ],
    sections: [
      {
        heading: 'Start with the season',
        text: 'A tomato in August needs salt and nothing else. The same tomato in February needs help: an hour in the oven, some sugar, some courage. Let the market decide the menu and you have done half of the cooking already.\n\nAsk at the stall what is good **today**. It is the one question that every seller likes.',
        caption: 'What is ripe needs little else.',
      },
      {
        heading: 'The table does the rest',
        text: 'Put bread, something salty and something green on the table before anybody arrives. Hungry people are bad listeners, and a full table says welcome faster than any host.\n\nBig bowls that travel from hand to hand start conversations. Plates from the kitchen end them.',
        caption: 'Bowls that travel make neighbours of strangers.',
      },
      {
        heading: 'What can wait, what cannot',
        text: 'Sauces, stews, dressings and anything sweet improve overnight. Leaves, fish and everything crisp want the last ten minutes. Write the evening down backwards from the moment when you want to sit: you will see at once where it is too full.\n\nIf it is, buy the dessert. Nobody has ever complained.',
        caption: 'Cooked yesterday, better today.',
      },
      {
        heading: 'For those who eat otherwise',
        text: 'Cook one dish that everybody can eat, instead of one extra plate for the person who is different. Vegetables, beans and good oil carry a whole evening, and the roast becomes what it should be: a side dish.\n\nAsk about allergies in the invitation, not at the door.',
        caption: 'Green in the middle, everything else around it.',
      },
    ],
    options: {
      head: ['', 'Work', 'For six', 'Can wait', 'Mood'],
      rows: [
        ['**One big pot**', '40 min', '18 €', 'a day', 'warm, unhurried'],
        ['**Build your own**', '30 min', '24 €', 'an hour', 'loud and cheerful'],
        ['**Three courses**', '3 h', '45 €', 'partly', 'an occasion'],
        ['**Everybody brings one**', '10 min', '8 €', 'yes', 'full of surprises'],
      ],
    },
    shares: {
      question: 'What guests praise on the way home',
      answers: [
        ['The talk', 38],
        ['One dish', 31],
        ['The dessert', 21],
        ['The wine', 10],
      ],
    },
    steps: [
      ['Three days before', 'Ask who comes and what they don’t eat'],
      ['The day before', 'Make the sauce and the sweet thing'],
      ['One hour before', 'Set the table, open the window, put on music'],
      ['At the door', 'Hand everybody a glass and something to carry'],
    ],
    sources: [
      {
        title: 'The ten-minute rule',
        site: 'The Patient Cook',
        quote: 'If it cannot rest for ten minutes, it should not be on a menu for friends.',
      },
      {
        title: 'Salt early, lemon late',
        site: 'Kitchen Notes',
        quote: 'People ask for the recipe when they mean the lemon.',
      },
      {
        title: 'A short history of the shared bowl',
        site: 'Table Quarterly',
        quote: 'The first social network was a dish in the middle.',
      },
    ],
  },
  {
    about:
      /\b(?:garden|plant|flower|tree|balcony|cats?\b|dog|pet|animal|bird|bees?\b|forest|nature|climate)/i,
    scenes: ['plants', 'cat', 'mountains', 'road', 'table'],
    lead: [
      'Living things do not read plans. That is the good news about {topic}: attention counts for more than talent, and most mistakes grow out.',
      'We asked what makes people stay with {topic} after the first enthusiasm is gone. The answer is a small daily habit and the right place by the window.',
    ],
    findings: [
      '**Light decides**, then water, then everything that is sold in bottles',
      'More is lost through too much care than through too little',
      'Start with three, learn their names, then get more',
      'Ten minutes each morning do more than a whole Saturday a month',
    ],
    sections: [
      {
        heading: 'Read the place first',
        text: 'Spend a day watching where the sun falls. A spot that looks bright to us can be dusk to a leaf. Two metres from the window, three quarters of the light are gone.\n\nChoose what suits the place, not the place that suits your choice. It saves money, and some grief.',
        caption: 'The brightest metre of the house.',
      },
      {
        heading: 'A rhythm instead of a schedule',
        text: 'Needs change with the weather, so a fixed calendar is always wrong. Go round with a cup of coffee instead. Touch the soil, look under a leaf, fill a bowl. What you see every day never gets out of hand.\n\nAnybody who lives with you is welcome to join. Some will supervise.',
        caption: 'Some help by looking on.',
      },
      {
        heading: 'When something goes wrong',
        text: 'Change **one** thing and wait two weeks. Most people change four, and never find out which of them helped.\n\nYellow and soft means too much. Brown and crisp means too little. Everything else is probably just the time of year.',
        caption: 'Most trouble is a season.',
      },
      {
        heading: 'Let the outside in',
        text: 'A corner left alone is not a lazy corner. Tall grass, a bowl of water and a pile of branches bring more life within a month than any purchase.\n\nTell the neighbours that it is on purpose. The best ones will copy it.',
        caption: 'Left alone, and full of guests.',
      },
    ],
    options: {
      head: ['', 'Time a week', 'Light', 'Forgives', 'Good for'],
      rows: [
        ['**Herbs**', '20 min', 'much', 'little', 'impatient cooks'],
        ['**Large leaves**', '10 min', 'some', 'much', 'beginners'],
        ['**Flowers**', '30 min', 'much', 'some', 'people with a balcony'],
        ['**A wild corner**', '0 min', 'any', 'all', 'birds, bees and philosophers'],
      ],
    },
    shares: {
      question: 'Why the first ones fail',
      answers: [
        ['Too much water', 46],
        ['Too little light', 33],
        ['A cold draught', 12],
        ['Pests', 9],
      ],
    },
    steps: [
      ['Today', 'Watch the light from morning to evening'],
      ['Saturday', 'Get three that suit it'],
      ['Every morning', 'One round with a cup in your hand'],
      ['In a month', 'Move the one that looks unhappy'],
    ],
    sources: [
      {
        title: 'Two metres from the window',
        site: 'The Indoor Gardener',
        quote: 'We call it bright because our eyes are polite.',
      },
      {
        title: 'Kind neglect',
        site: 'Leaf & Paw',
        quote: 'Most things that live with us would like to be left in peace, near us.',
      },
      {
        title: 'The untidy corner',
        site: 'Field Letters',
        quote: 'I stopped mowing a strip as wide as a bed. By June it had tenants.',
      },
    ],
  },
  {
    about:
      /\b(?:sleep|run(?:ning)?\b|sport|health|fitness|yoga|bike|cycling|marathon|swim|hik|walk|stress|body|doctor|diet|football|gym|road)/i,
    scenes: ['road', 'mountains', 'coast', 'plants', 'table'],
    lead: [
      'The body is fair: it pays back what you do often, and ignores what you do once. So we looked at {topic} with one question in mind. What can a busy person keep up?',
      'Most advice on {topic} is right and useless, since nobody follows it in February. This report keeps only what survives a bad week.',
    ],
    findings: [
      '**Often beats hard**: three short times a week do more than one heroic Sunday',
      'The first ten minutes decide; after them hardly anybody turns back',
      'Sleep is where progress happens. Everything else only asks for it',
      'People who go **together** miss half as many days',
    ],
    sections: [
      {
        heading: 'Small enough for a bad day',
        text: 'Set the daily goal so low that you would be ashamed to skip it. Ten minutes count. On good days you will do more, and on bad days you still keep the promise.\n\nThe habit is the goal for the first month. Speed, weight and distance come later, and by themselves.',
        caption: 'Ten minutes are enough to begin.',
      },
      {
        heading: 'Slower than you think',
        text: 'Go at a pace at which you can speak in whole sentences. It feels too easy, and it is what trained people do most of the time. One day a week may be hard; two already cost you the third.\n\nIf you are alone, sing. If you cannot, slow down.',
        caption: 'The right speed leaves breath for a story.',
      },
      {
        heading: 'Rest is part of the plan',
        text: 'Put the rest days into the calendar first. Tired legs recover in a day, tired heads take longer. A short walk in daylight, dinner a little earlier, the phone in another room: none of it is new, and all of it works.\n\nIf pain stays for more than a week, see somebody who knows more than a report.',
        caption: 'Nothing to do is something to do.',
      },
      {
        heading: 'Make it pleasant',
        text: 'Lay your things out in the evening. Choose the beautiful way, not the efficient one. Meet somebody at the corner: excuses are easy to invent and hard to say aloud.\n\nAnd celebrate odd numbers. The seventeenth time deserves a cake as much as the hundredth.',
        caption: 'The beautiful way is the one that you take again.',
      },
    ],
    options: {
      head: ['', 'A week', 'Needs', 'Joints', 'Company'],
      rows: [
        ['**Walking**', '5 × 30 min', 'shoes', '★★★★★', 'easy'],
        ['**Running**', '3 × 25 min', 'good shoes', '★★☆☆☆', 'easy'],
        ['**Cycling**', '2 × 60 min', 'a bike', '★★★★☆', 'in a row'],
        ['**Swimming**', '2 × 40 min', 'a pool', '★★★★★', 'before and after'],
      ],
    },
    shares: {
      question: 'What keeps people going after three months',
      answers: [
        ['A friend who waits', 44],
        ['A fixed time', 29],
        ['Visible progress', 17],
        ['New equipment', 10],
      ],
    },
    steps: [
      ['Tonight', 'Put the shoes next to the door'],
      ['Week 1', 'Ten minutes on three days, nothing more'],
      ['Week 3', 'Find somebody to come along'],
      ['Week 8', 'Pick one small event and put your name down'],
    ],
    sources: [
      {
        title: 'The ten-minute contract',
        site: 'Everyday Athlete',
        quote: 'I have regretted many plans. I have never regretted ten minutes.',
      },
      {
        title: 'Easy days, easy to say',
        site: 'The Long Run',
        quote: 'Amateurs train too hard to train enough.',
      },
      {
        title: 'Why we quit in week five',
        site: 'Habit Letters',
        quote: 'Nobody stops because of the rain. They stop because nobody noticed that they came.',
      },
    ],
  },
  {
    about:
      /\b(?:phone|apps?\b|computer|laptop|internet|robot|software|code|electric|camera|energy|solar|battery|ai\b|technology|game|space|science)/i,
    scenes: ['desk', 'city', 'forms', 'road', 'northernLights'],
    lead: [
      'New things promise to save time and then ask for it. We looked at {topic} as a careful friend would: what does it really change on an ordinary Tuesday?',
      'Behind the headlines about {topic} there are three quiet questions. Does it work without me? Does it work for years? And who can repair it?',
    ],
    findings: [
      'The second-best model of **last year** is the best buy in almost every comparison',
      'What you already own decides more than any test result',
      'Look at the price for **five years**, not at the one in the shop window',
      'A thing that needs a manual will be used for a month',
    ],
    sections: [
      {
        heading: 'What it is good for',
        text: 'Write down the three things you would do with it every week. If you only find two, borrow one first. Most of what makes a launch exciting is never touched after the first weekend.\n\nThe features that people use for years sound dull: it starts at once, it lasts the day, it does not lose anything.',
        caption: 'An ordinary Tuesday is the real test.',
      },
      {
        heading: 'The price behind the price',
        text: 'Add what comes later: subscriptions, cables, power, the case, the repair. Over five years these make up between a third and a half of what you pay.\n\nIt also works the other way round. A battery that can be changed is worth more than any discount.',
        caption: 'Small amounts, every month, for years.',
      },
      {
        heading: 'Who is listening',
        text: 'Ask what the thing knows about you, and where that goes. A good maker says it on one page. If you need a lawyer to read the answer, that is the answer.\n\nTurn everything off on the first day and switch on only what you miss. You will be surprised how little it is.',
        caption: 'Many windows, and not all of them need a light.',
      },
      {
        heading: 'What comes next',
        text: 'The next version is always six months away. Waiting is right when something fundamental changes, such as a standard or a law. It is wrong when only the number changes.\n\nBuy when the old one bothers you daily. Sell it while somebody still wants it.',
        caption: 'The next big thing, seen from a small road.',
      },
    ],
    options: {
      head: ['', 'First year', 'Five years', 'Repair', 'Verdict'],
      rows: [
        ['**The newest**', '900 €', '1,450 €', 'difficult', 'for those who need it to work'],
        ['**Last year’s**', '520 €', '980 €', 'possible', 'our choice'],
        ['**Second hand**', '260 €', '610 €', 'with luck', 'brave and sensible'],
        ['**What you have**', '0 €', '120 €', 'you know it', 'better than you think'],
      ],
    },
    shares: {
      question: 'Used every week, one year later',
      answers: [
        ['The basics', 64],
        ['One clever extra', 21],
        ['What the advert showed', 9],
        ['The accessories', 6],
      ],
    },
    steps: [
      ['Today', 'Write down three things you would use weekly'],
      ['This week', 'Borrow one from a friend for two days'],
      ['Next week', 'Compare the price for five years'],
      ['Then', 'Buy last year’s model, and sell the old one'],
    ],
    sources: [
      {
        title: 'The five-year price',
        site: 'Plain Numbers',
        quote: 'Cheap is a price on the first day. Expensive is a feeling on all the others.',
      },
      {
        title: 'Dull features, long lives',
        site: 'The Repair Table',
        quote: 'I have never had a customer who cried over a missing colour.',
      },
      {
        title: 'One page about privacy',
        site: 'Quiet Machines',
        quote: 'If they can explain the camera in a minute, they can explain the data in two.',
      },
    ],
  },
  {
    about:
      /\b(?:money|budget|sav(e|ing)|job|work|business|start-?up|market|office|study|exam|school|learn|language|career|meeting|teams?\b|company)/i,
    scenes: ['desk', 'city', 'road', 'forms', 'plants'],
    lead: [
      'Progress looks dramatic from outside and boring from within. With {topic} it is the same: a few dull habits, kept for a year, beat every clever plan.',
      'We read what successful people say about {topic}, and then what they do. The second list is much shorter.',
    ],
    findings: [
      'What gets a **fixed hour** gets done; what gets a good intention does not',
      'Write it down: a number on paper weighs more than one in the head',
      'The first tenth of the effort brings half of the result',
      'Tell **one** person what you are going to do, and by when',
    ],
    sections: [
      {
        heading: 'Where you stand',
        text: 'Before you change anything, look for two weeks. Write down where the hours, or the euros, really go. Nobody likes the list, and everybody finds the same thing in it: a large post that gives little back.\n\nStart there. It hurts less than saving on coffee.',
        caption: 'Two weeks of honest notes.',
      },
      {
        heading: 'One thing at a time',
        text: 'A team, a family or a single head can push one thing properly. Pick it for a month and put the others on a list with a date. The list calms those who are afraid that their topic is forgotten.\n\nAt the end of the month, decide anew. That is the whole method.',
        caption: 'Many lights, one goal.',
      },
      {
        heading: 'Let it run by itself',
        text: 'Good systems need no willpower. Money that leaves on the first of the month is not missed. A book on the pillow gets read. A meeting with an end gets to the point.\n\nAsk of every good habit how it could happen without you.',
        caption: 'A straight way needs little steering.',
      },
      {
        heading: 'When it stalls',
        text: 'It will, usually in the sixth week. Make the next step smaller, not the goal. Then look at how far you have come: we are good at seeing the gap and bad at seeing the road.\n\nTake a day off before you need one.',
        caption: 'Growth you do not notice from day to day.',
      },
    ],
    options: {
      head: ['', 'Effort', 'Shows after', 'Risk', 'Good for'],
      rows: [
        ['**Small and daily**', '15 min a day', '6 weeks', 'none', 'nearly everybody'],
        ['**One big push**', '2 weekends', '1 week', 'burning out', 'things with a deadline'],
        ['**With a coach**', '1 h a week', '4 weeks', 'the cost', 'people who are stuck'],
        ['**Wait and see**', 'none', 'never', 'regret', 'nobody we asked'],
      ],
    },
    shares: {
      question: 'What helped most, in hindsight',
      answers: [
        ['Starting earlier', 39],
        ['A fixed time', 28],
        ['Asking for help', 22],
        ['The perfect tool', 11],
      ],
    },
    steps: [
      ['Today', 'Choose the one thing, and say it to somebody'],
      ['Two weeks', 'Write down what really happens'],
      ['A month', 'Let the best habit run by itself'],
      ['A quarter', 'Look back, keep half, drop half'],
    ],
    sources: [
      { title: 'The boring year', site: 'Compound Letters', quote: 'It looked like luck, on the last day.' },
      {
        title: 'Meetings with an end',
        site: 'The Short Agenda',
        quote: 'We did not need better ideas. We needed fewer of them at once.',
      },
      {
        title: 'The list nobody likes',
        site: 'Plain Numbers',
        quote: 'I thought it was the coffee. It was the car.',
      },
    ],
  },
  { about: /./, scenes: ['forms', 'mountains', 'city', 'desk', 'coast'], ...speechIn('en').subject },
]

/** The field that most words of a question belong to, or else the first one; the last takes what no other knows about. */
export function subjectOf(topic: string): Subject {
  const weights = fields.map(([subject, words]) => {
    const found = [...topic.matchAll(words)]
    return [subject, found.length - (found[0]?.index ?? 0) / 1000] as const
  })
  const [subject, weight] = weights.reduce((best, next) => (next[1] > best[1] ? next : best))
  return weight > 0 ? subject : subjects.at(-1)!
}

const fields = subjects.slice(0, -1).map((subject) => [subject, new RegExp(subject.about, 'gi')] as const)
