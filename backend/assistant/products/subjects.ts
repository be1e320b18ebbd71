/*
 * Holds ready-made English texts and scene names for a handful of subjects, and picks the set that
 * suits a product's title. When the module loads, `subjects` is built first, its last entry filled
 * from the translations, and then the search patterns are made from the entries before it.
 * `findSubject` counts matches in a title, turns them into weights and returns the entry itself,
 * not a copy: callers share it and must not change it. The `{topic}` placeholder is still in the
 * returned texts, so filling it in is up to the caller.
 */
import { translationsFor } from '../languages/translations'
import type { SceneName } from '../pictures/scenes'

/** Texts about a subject. `{topic}` stands for the product's title. */
export interface Subject {
  /**
   * `findSubject` rebuilds this pattern with flags of its own, so flags set here make no
   * difference to it. Apart from the fallback's, the patterns start with `\b`, so a word counts
   * just from its beginning: "great" doesn't match `eat`. An alternative without `\b` at its end
   * also finds longer words: `hik` matches "hike" and "hiking", while `sea\b` skips "season" and
   * `trains?\b` skips "training". Decide this for each new word, since a short one without the
   * closing `\b` can pull in unrelated titles.
   */
  about: RegExp
  /** Scenes for the images, the cover first. */
  scenes: SceneName[]
  /**
   * The leads written out below all contain `{topic}`, and no other text of those subjects does,
   * so the rest reads the same for every title. The placeholder stands in the middle of a
   * sentence. Words around it have to suit a single noun as well as a long phrase. With the title
   * "Coffee" filled in as it is, the second lead about food begins "There are thousands of
   * opinions about Coffee". Leads may contain bold marks, too.
   */
  lead: string[]
  /**
   * Short statements in Markdown, four for each subject written out below. They have no period at
   * the end, even where one consists of two sentences, so keep to that when adding some. Bold
   * marks have to come in pairs within one finding: a single `**` has nothing to close it and
   * would be shown as two asterisks. For places that don't show Markdown, `firstSentences` removes
   * the marks.
   */
  findings: string[]
  /**
   * `citedSourceToHtml` takes the source and the section from the same position in a product's
   * content, so the two lists have to correspond, and sections must not be fewer than sources. The
   * subjects written out below have four sections and three sources: source 3 goes with the third
   * section, and the fourth section has no source. Where the content keeps this order, moving a
   * section puts another text below a quote.
   */
  sections: Section[]
  /**
   * A table whose rows need as many cells as `head`, because Markdown tables drop surplus cells
   * and leave missing ones empty. Below, it's five columns and four rows, with an empty corner
   * cell above the bold row names. No cell contains `|`, which would start another cell. Take care
   * when inserting prices with `String.replace`: in a replacement string, `$$` stands for one
   * dollar sign, so "$$" would come out as "$". Stars are outside `latin1Pattern`, so `layoutText`
   * looks for them in the fallback fonts.
   */
  options: { head: string[]; rows: string[][] }
  /** Answers with their percentages. */
  shares: { question: string; answers: [string, number][] }
  /**
   * Pairs in the order in which they are to be done, four for each subject written out below. The
   * first part is a relative time such as "Today" or "Two weeks before" and not a calendar date,
   * so the plan holds on whatever day a product is made. The labels `when` and `what` exist for
   * the type checker alone: at run time these are plain arrays, read by position.
   */
  steps: [when: string, what: string][]
  /**
   * The position matters, because a cited source is looked up by a number that starts at 1:
   * `citedSourceToHtml` reads index `number - 1`. With three sources, number 1 gives the first,
   * while 0 and 4 find nothing and lead to `undefined` instead of a page. Reordering the list can
   * make an existing link show another source, and removing an entry can leave a link without a
   * page. New sources are best added at the end, together with a section at the same position.
   */
  sources: Source[]
}

/**
 * One chapter with its picture's caption. The picture itself isn't part of the texts: a subject
 * lists its scenes separately, five in each entry of `subjects`, which is one for the cover and as
 * many others as there are sections in the entries written out.
 */
export interface Section {
  /**
   * Plain text without bold marks or a final period. The heading doesn't contain the topic, so it
   * has to make sense under any title that leads to this subject.
   */
  heading: string
  /**
   * Paragraphs are separated by `\n\n`, and both readers of such texts depend on exactly that:
   * `citedSourceToHtml` makes one `<p>` of each part, and `firstSentences` turns the separator
   * into a space before it looks for sentences. A single `\n` would separate nothing in either.
   * Bold has to open and close within a paragraph, because the source page replaces the marks
   * paragraph by paragraph. A pair that spans two of them would stay visible as asterisks.
   */
  text: string
  /**
   * A full sentence with a period, in plain text. In Markdown, an image has one text in square
   * brackets and can have another in double quotes. The captions below contain neither `]` nor a
   * straight `"`, which could end such a text too early. Apostrophes are curly, which also saves
   * escaping them in these single-quoted strings.
   */
  caption: string
}

/**
 * What a report quotes from elsewhere. It has no number or address of its own: a source is
 * identified by its position in the list of its subject, so two sources with the same texts would
 * still be different ones.
 */
export interface Source {
  /**
   * Used twice on the page of the source, as the title of the browser tab and as the heading. It
   * should therefore be understandable without the site's name, which the tab doesn't show.
   */
  title: string
  /**
   * Written in normal capitalization, since the style sheet of the source page turns it into
   * capitals. Names may repeat: "Table Quarterly" and "Plain Numbers" each occur in two subjects,
   * so this is no key for finding a source.
   */
  site: string
  /**
   * Stored without quotation marks around it, because the page of the source sets it off as a
   * `<blockquote>`. Whoever shows it in running text has to add the marks. It's kept to a few
   * short sentences, as it's displayed in larger type than the text below it.
   */
  quote: string
}

/**
 * The last entry must stay the fallback, because `findSubject` finds it by its position and not by
 * its pattern. New subjects go before it. The position of the others matters just for equal
 * weights. In the shares written out below, the answers run from the largest to the smallest and
 * add up to 100, for example 46 + 24 + 19 + 11, so changing one percentage means adjusting
 * another. A scene may occur twice in a subject, as "table" does for food. The fallback spreads
 * the translated texts last, so a key in them would replace `about` or `scenes`.
 */
export const subjects: Subject[] = [
  {
    about:
      /\b(?:birthday|wedding|anniversary|christmas|halloween|celebrat|gifts?\b|presents?\b|farewell|graduation|surprise)/i,
    scenes: ['forms', 'table', 'city', 'plants', 'coast'],
    lead: [
      'Nobody remembers the decorations. People remember that somebody thought of them. So we looked at {topic} through the eyes of the guest of honor.',
      'The best celebrations are small, well timed and a little bit wrong. Here’s what makes {topic} a day people still talk about.',
    ],
    findings: [
      '**One surprise** is enough; a second one makes people nervous',
      'A gift of **time together** beats one that takes up space',
      'Put an end time on the invitation: the best parties stop before they’re over',
      'Everybody brings something, so nobody has to do it all',
    ],
    sections: [
      {
        heading: 'Who it’s for',
        text: 'Write down three things this person never gets tired of. The plan is on that list, whether it’s dancing, dumplings or being in bed by ten.\n\nShy people love a table for six. Loud ones love a reason to make a speech.',
        caption: 'Made for one person, enjoyed by all.',
      },
      {
        heading: 'The hour that matters',
        text: 'Every party has one moment everybody takes a picture of: the cake, the toast, the door opening. Plan that one carefully, and let the rest happen.\n\nTell two people what’s going to happen and when. Three is a rumor.',
        caption: 'The moment just before the candles.',
      },
      {
        heading: 'Food, music, light',
        text: 'Warm food on small plates, music you can talk over, and half the lights off. It costs next to nothing and changes everything.\n\nPut one friend in charge of the first hour of music and another in charge of the last. They’ll argue, and it’ll be great.',
        caption: 'Half the lights are plenty.',
      },
      {
        heading: 'The gift',
        text: 'Chip in for one good thing, or give them a date: a cooking class, a day at the beach, tickets for two. Print it out, so there’s something to unwrap.\n\nWhat they’ll keep the longest is the card with a line from each of you.',
        caption: 'Something to unwrap, something to look forward to.',
      },
    ],
    options: {
      head: ['', 'For', 'Per person', 'Work', 'Mood'],
      rows: [
        ['**Picnic**', '6–20', '$8', 'a little', 'easy, if it doesn’t rain'],
        ['**Dinner at home**', '4–10', '$12', 'some', 'cozy, and it runs late'],
        ['**A restaurant**', '8–30', '$30', 'a little', 'somebody else does the dishes'],
        ['**A day out**', '3–8', '$40', 'some', 'the photos will be great'],
      ],
    },
    shares: {
      question: 'What people say was the best part',
      answers: [
        ['Who was there', 46],
        ['The surprise', 24],
        ['Food and cake', 19],
        ['The gift', 11],
      ],
    },
    steps: [
      ['Now', 'Pick the date, and one person who’s in on everything'],
      ['Two weeks before', 'Send the invites, and ask who’s bringing what'],
      ['The day before', 'Cake, music, candles, and a charged phone'],
      ['The day of', 'Get there an hour early, and sit down before the guests arrive'],
    ],
    sources: [
      {
        title: 'In praise of the small party',
        site: 'Table Quarterly',
        quote: 'Eight people is a conversation. Eighteen is a line for the bathroom.',
      },
      {
        title: 'Gifts that take time',
        site: 'Monday Papers',
        quote: 'I’ve forgotten the scarf. I still make the soup we learned that day.',
      },
      {
        title: 'How to end an evening',
        site: 'Second Thoughts',
        quote: 'Send them home while they still want to stay.',
      },
    ],
  },
  {
    about:
      /\b(?:trains?\b|travel|trip|holiday|vacation|city|cities|weekend|flight|hotel|island|beach|sea\b|summer|tours?\b|lisbon|paris|japan|norway|hik|trails?\b|northern lights|lighthouse)/i,
    scenes: ['train', 'coast', 'city', 'northernLights', 'mountains'],
    lead: [
      'The best trips start before the bags are packed. Three choices decide almost everything about {topic}: **when** you go, **how slowly** you travel and **what you leave out**.',
      'Ask ten people about {topic} and you’ll get ten routes. Ask what they remember a year later, and the answers are surprisingly similar.',
    ],
    findings: [
      'The weeks **just before and after** peak season have almost the same weather for a lot less money',
      'One less stop makes the whole trip better: every move costs you half a day',
      'Book what might sell out, and **leave the evenings open**',
      'The slow route is often the prettiest, and door to door it’s sometimes the fastest, too',
    ],
    sections: [
      {
        heading: 'When to go',
        text: 'Late spring and early fall win almost every comparison. The days are long, there are rooms left and people have time to talk. If you’re tied to school vacations, go against the flow: arrive on a Tuesday, see the famous places before nine, and save the middle of the day for shade, water and a long lunch.\n\nCheck one thing before you set the date: local festivals. They can make a trip, or triple its price.',
        caption: 'Any famous view is quietest at first light.',
      },
      {
        heading: 'Half the fun',
        text: 'A window seat turns the hours in between into part of the vacation. For anything up to a night away, the train is hard to beat: no early taxi, no security line, and you wake up in the middle of things.\n\nSit on the water side, if there is one. Bring food that doesn’t smell, and something to share.',
        caption: 'Dinner on board, breakfast in another country.',
      },
      {
        heading: 'Where to stay',
        text: 'Pick the street, not the stars. A ten-minute walk from the center is the sweet spot: you hear the city in the morning but sleep at night. Read the three newest reviews and the three worst, and skip the rest.\n\nFor groups, one apartment with a big table beats four hotel rooms. The best evenings happen around it.',
        caption: 'Ten minutes from the center, the evenings belong to the neighbors.',
      },
      {
        heading: 'What to leave out',
        text: 'List everything you want to see. Then cross out every third line. What’s left gets the time it deserves, and what you crossed out is a reason to come back.\n\nA good day has **one** plan. Everything else can happen or not.',
        caption: 'Nothing planned, nothing missed.',
      },
    ],
    options: {
      head: ['', 'Time', 'Cost', 'Comfort', 'Best for'],
      rows: [
        ['**Night train**', '10–14 h', '$$', '★★★★★', 'waking up downtown'],
        ['**Flight**', '5–7 h door to door', '$–$$$', '★★☆☆☆', 'long distances, short vacations'],
        ['**Car**', 'up to you', '$$', '★★★☆☆', 'small towns and big families'],
        ['**Ferry**', 'a day', '$$', '★★★★☆', 'people who love the ride'],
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
      ['Today', 'Agree on the week, and on a budget everybody’s OK with'],
      ['This week', 'Book your tickets and the first two nights'],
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
        title: 'What travelers remember',
        site: 'Journal of Small Journeys',
        quote: 'You forget the sights in the order you checked them off.',
      },
    ],
  },
  {
    about:
      /\b(?:food|cook|dinner|lunch|breakfast|recipe|eat(?:ing)?\b|restaurant|coffee|tea\b|bread|pasta|pizza|cake|wine|supper|kitchen|vegan|cheese)/i,
    scenes: ['table', 'plants', 'coast', 'table', 'city'],
    lead: [
      'Good food is mostly good timing. We looked at {topic} from the guests’ side of the table: what do they rave about, what do they leave on the plate, and what lets the cook sit down with them?',
      'There are thousands of opinions about {topic} but only a handful of rules that all good cooks agree on. Here’s the handful.',
    ],
    findings: [
      '**Salt, acid and heat** explain most of the difference between fine and wonderful',
      'Guests remember the first bite and the last one: put your effort there',
      'Two dishes made well beat five made just in time',
      'Almost everything that tastes like patience can be made **the day before**',
    ],
    sections: [
      {
        heading: 'Start with the season',
        text: 'A tomato in August needs salt and nothing else. The same tomato in February needs help: an hour in the oven, some sugar, some courage. Let the market pick the menu, and half the cooking is already done.\n\nAsk what’s good **today**. It’s the one question every vendor loves.',
        caption: 'Ripe doesn’t need much help.',
      },
      {
        heading: 'The table does the rest',
        text: 'Put bread, something salty and something green on the table before anybody arrives. Hungry people are bad listeners, and a full table says welcome faster than any host.\n\nBig bowls that get passed around start conversations. Plates from the kitchen end them.',
        caption: 'Pass a bowl, and strangers turn into neighbors.',
      },
      {
        heading: 'What can wait',
        text: 'Sauces, stews, dressings and anything sweet get better overnight. Salad, fish and anything crisp belong in the last ten minutes. Plan the evening backward from the moment you want to sit down, and you’ll see right away where it’s too full.\n\nIf it is, buy the dessert. Nobody has ever complained.',
        caption: 'Cooked yesterday, better today.',
      },
      {
        heading: 'Room for every diet',
        text: 'Cook one dish everybody can eat, instead of an extra plate for the one person who can’t. Vegetables, beans and good olive oil can carry a whole evening, and the roast becomes what it should be: a side dish.\n\nAsk about allergies in the invitation, not at the door.',
        caption: 'Green in the middle, everything else around it.',
      },
    ],
    options: {
      head: ['', 'Work', 'For six', 'Can wait', 'Mood'],
      rows: [
        ['**One big pot**', '40 min', '$18', 'a day', 'warm and unhurried'],
        ['**Build your own**', '30 min', '$24', 'an hour', 'loud and cheerful'],
        ['**Three courses**', '3 h', '$45', 'some of it', 'a special occasion'],
        ['**Potluck**', '10 min', '$8', 'yes', 'full of surprises'],
      ],
    },
    shares: {
      question: 'What guests rave about on the way home',
      answers: [
        ['The conversation', 38],
        ['One dish', 31],
        ['The dessert', 21],
        ['The wine', 10],
      ],
    },
    steps: [
      ['Three days before', 'Ask who’s coming and what they don’t eat'],
      ['The day before', 'Make the sauce and the dessert'],
      ['One hour before', 'Set the table, open a window, put on some music'],
      ['At the door', 'Hand everybody a glass and something to carry'],
    ],
    sources: [
      {
        title: 'The ten-minute rule',
        site: 'The Patient Cook',
        quote: 'If it can’t rest for ten minutes, it shouldn’t be on a menu for friends.',
      },
      {
        title: 'Salt early, lemon late',
        site: 'Kitchen Notes',
        quote: 'People ask for the recipe when they mean the lemon.',
      },
      {
        title: 'A short history of the shared bowl',
        site: 'Table Quarterly',
        quote: 'The first social network was a bowl in the middle of the table.',
      },
    ],
  },
  {
    about: /\b(?:garden|houseplant|flower|tree|balcony)/i,
    scenes: ['plants', 'cat', 'mountains', 'road', 'table'],
    lead: [
      'Living things don’t read plans. That’s the good news about {topic}: attention counts for more than talent, and most mistakes grow out.',
      'We asked what makes people stick with {topic} once the first excitement wears off. The answer is a small daily habit and the right spot by the window.',
    ],
    findings: [
      '**Light comes first**, then water, then whatever they sell in bottles',
      'Too much care does more damage than too little',
      'Start with three plants, learn their names, then get more',
      'Ten minutes every morning does more than a whole Saturday once a month',
    ],
    sections: [
      {
        heading: 'Read the room first',
        text: 'Spend a day watching where the sun falls. A spot that looks bright to us can be dusk to a leaf. Six feet from the window, three quarters of the light is gone.\n\nPick what suits the spot, not the spot that suits your pick. It saves money, and some grief.',
        caption: 'The brightest spot in the house.',
      },
      {
        heading: 'Skip the schedule',
        text: 'Needs change with the weather, so a fixed schedule is always wrong. Make the rounds with a cup of coffee instead. Touch the soil, look under a leaf, fill a bowl. What you see every day never gets out of hand.\n\nAnybody who lives with you is welcome to join. Some will supervise.',
        caption: 'Some help by watching.',
      },
      {
        heading: 'When things go wrong',
        text: 'Change **one** thing and wait two weeks. Most people change four, and never find out which one helped.\n\nYellow and soft means too much. Brown and crisp means too little. Everything else is probably just the time of year.',
        caption: 'Most trouble is just a season.',
      },
      {
        heading: 'Let the outside in',
        text: 'A wild corner isn’t a lazy corner. Tall grass, a bowl of water and a pile of branches bring in more life in a month than anything you could buy.\n\nTell the neighbors it’s on purpose. The best ones will copy you.',
        caption: 'Left alone, and full of guests.',
      },
    ],
    options: {
      head: ['', 'Per week', 'Light', 'Forgives', 'Good for'],
      rows: [
        ['**Herbs**', '20 min', 'a lot', 'very little', 'impatient cooks'],
        ['**Leafy plants**', '10 min', 'some', 'a lot', 'beginners'],
        ['**Flowers**', '30 min', 'a lot', 'some', 'people with a balcony'],
        ['**A wild corner**', '0 min', 'any', 'everything', 'birds, bees and philosophers'],
      ],
    },
    shares: {
      question: 'Why first plants fail',
      answers: [
        ['Too much water', 46],
        ['Too little light', 33],
        ['A cold draft', 12],
        ['Pests', 9],
      ],
    },
    steps: [
      ['Today', 'Watch the light from morning to evening'],
      ['Saturday', 'Get three plants that will like it there'],
      ['Every morning', 'Make the rounds, coffee in hand'],
      ['In a month', 'Move the one that looks unhappy'],
    ],
    sources: [
      {
        title: 'Six feet from the window',
        site: 'The Indoor Gardener',
        quote: 'We call it bright because our eyes are polite.',
      },
      {
        title: 'Benign neglect',
        site: 'Leaf & Paw',
        quote: 'Most things that live with us want to be left alone, right next to us.',
      },
      {
        title: 'The untidy corner',
        site: 'Field Letters',
        quote: 'I stopped mowing a strip the size of a bed. By June it had tenants.',
      },
    ],
  },
  {
    about:
      /\b(?:sleep|run(?:ning)?\b|sport|health|fitness|yoga|bike|cycling|marathon|swim|walk|stress|body|doctor|diet|football|gym|road)/i,
    scenes: ['road', 'mountains', 'coast', 'plants', 'table'],
    lead: [
      'The body is fair: it rewards what you do often, and ignores what you do once. So we looked at {topic} with one question in mind: what can a busy person keep up?',
      'Most advice on {topic} is right and useless, because nobody’s still following it in February. Here’s what survives a bad week.',
    ],
    findings: [
      '**Often beats hard**: three short sessions a week do more than one heroic Sunday',
      'It’s all about the first ten minutes: after that, hardly anybody turns back',
      'Sleep is where progress happens. Everything else just asks for it',
      'People who go **together** miss half as many days',
    ],
    sections: [
      {
        heading: 'Plan for bad days',
        text: 'Set the daily goal so low that you’d be embarrassed to skip it. Ten minutes counts. On good days you’ll do more, and on bad days you’ll still keep your promise.\n\nFor the first month, the habit is the goal. Speed, weight and distance come later, all by themselves.',
        caption: 'Ten minutes is enough to get started.',
      },
      {
        heading: 'Slower than you think',
        text: 'Go at a pace where you can talk in full sentences. It feels too easy, and it’s what trained people do most of the time. One hard day a week is plenty.\n\nIf you’re alone, sing. If you can’t, slow down.',
        caption: 'The right pace leaves you breath for a story.',
      },
      {
        heading: 'Rest is part of the plan',
        text: 'Put the rest days on the calendar first. Tired legs recover in a day, tired heads take longer. A short walk in daylight, dinner a little earlier, your phone in another room: none of it is new, and all of it works.\n\nIf something hurts for more than a week, ask a doctor, not a report.',
        caption: 'Doing nothing is doing something.',
      },
      {
        heading: 'Make it fun',
        text: 'Lay out your things the night before. Take the pretty route, not the efficient one. Meet somebody on the corner: excuses are easy to make up and hard to say out loud.\n\nAnd celebrate odd numbers. The seventeenth time deserves a cake as much as the hundredth.',
        caption: 'The pretty route is the one you’ll take again.',
      },
    ],
    options: {
      head: ['', 'Per week', 'You need', 'Joints', 'With friends'],
      rows: [
        ['**Walking**', '5 × 30 min', 'shoes', '★★★★★', 'easy'],
        ['**Running**', '3 × 25 min', 'good shoes', '★★☆☆☆', 'easy'],
        ['**Cycling**', '2 × 60 min', 'a bike', '★★★★☆', 'single file'],
        ['**Swimming**', '2 × 40 min', 'a pool', '★★★★★', 'before and after'],
      ],
    },
    shares: {
      question: 'What keeps people going after three months',
      answers: [
        ['A friend who’s waiting', 44],
        ['A set time', 29],
        ['Visible progress', 17],
        ['New gear', 10],
      ],
    },
    steps: [
      ['Tonight', 'Put your shoes by the door'],
      ['Week 1', 'Ten minutes on three days, nothing more'],
      ['Week 3', 'Find somebody to come along'],
      ['Week 8', 'Pick one small event and sign up'],
    ],
    sources: [
      {
        title: 'The ten-minute contract',
        site: 'Everyday Athlete',
        quote: 'I’ve regretted plenty of plans. I’ve never regretted ten minutes.',
      },
      {
        title: 'The case for easy days',
        site: 'The Long Run',
        quote: 'Amateurs train too hard to train enough.',
      },
      {
        title: 'Why we quit in week five',
        site: 'Habit Letters',
        quote: 'Nobody quits because of the rain. They quit because nobody noticed they showed up.',
      },
    ],
  },
  {
    about: /\b(?:phone|apps?\b|computer|laptop|robot|software|electric|camera|battery|ai\b|technology)/i,
    scenes: ['desk', 'city', 'forms', 'road', 'northernLights'],
    lead: [
      'New things promise to save you time, and then they ask for it. We looked at {topic} the way a careful friend would: what does it really change on an ordinary Tuesday?',
      'Behind the headlines about {topic} there are three quiet questions: does it work without me, does it work for years, and who can fix it?',
    ],
    findings: [
      '**Last year’s** second-best model is the best buy in almost every comparison',
      'What you already own matters more than any test result',
      'Look at the price over **five years**, not the one on the tag',
      'Anything that needs a manual gets used for a month',
    ],
    sections: [
      {
        heading: 'What it’s good for',
        text: 'Write down three things you’d do with it every week. If you can only think of two, borrow one first. Most of what makes a launch exciting never gets touched after the first weekend.\n\nThe features people use for years sound boring: it starts right away, it lasts all day, it doesn’t lose anything.',
        caption: 'An ordinary Tuesday is the real test.',
      },
      {
        heading: 'Beyond the price tag',
        text: 'Add up what comes later: subscriptions, cables, power, the case, the repairs. Over five years, that’s a third to a half of what you pay.\n\nIt works the other way around, too. A battery you can replace is worth more than any discount.',
        caption: 'Small amounts, every month, for years.',
      },
      {
        heading: 'Who’s listening',
        text: 'Ask what it knows about you, and where that goes. A good company says so on one page. If you need a lawyer to read the answer, that’s your answer.\n\nTurn everything off on day one, and turn on only what you miss. You’ll be surprised how little that is.',
        caption: 'So many windows, and not all of them need a light on.',
      },
      {
        heading: 'What comes next',
        text: 'The next version is always six months away. Waiting makes sense when something big changes, like a standard or a law. It doesn’t when only the number changes.\n\nBuy when the old one bothers you every day. Sell it while somebody still wants it.',
        caption: 'The next big thing, seen from a small road.',
      },
    ],
    options: {
      head: ['', 'First year', 'Five years', 'Repairs', 'Verdict'],
      rows: [
        ['**The newest**', '$900', '$1,450', 'difficult', 'if your job depends on it'],
        ['**Last year’s**', '$520', '$980', 'possible', 'our pick'],
        ['**Used**', '$260', '$610', 'with luck', 'brave and sensible'],
        ['**What you have**', '$0', '$120', 'you know how', 'better than you think'],
      ],
    },
    shares: {
      question: 'Still used every week, one year later',
      answers: [
        ['The basics', 64],
        ['One clever extra', 21],
        ['What was in the ad', 9],
        ['The accessories', 6],
      ],
    },
    steps: [
      ['Today', 'Write down three things you’d use every week'],
      ['This week', 'Borrow one from a friend for two days'],
      ['Next week', 'Compare prices over five years'],
      ['Then', 'Buy last year’s model, and sell the old one'],
    ],
    sources: [
      {
        title: 'The five-year price',
        site: 'Plain Numbers',
        quote: 'Cheap is a price on day one. Expensive is a feeling every day after that.',
      },
      {
        title: 'Boring features, long lives',
        site: 'The Repair Table',
        quote: 'I’ve never had a customer cry over a missing color.',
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
      /\b(?:money|budget|sav(e|ing)|job|business|start-?up|market|office|study|exams?\b|school|learn|language|career|meeting|teams?\b|company)/i,
    scenes: ['desk', 'city', 'road', 'forms', 'plants'],
    lead: [
      'Progress looks dramatic from the outside and boring from the inside. It’s the same with {topic}: a few dull habits, kept up for a year, beat any clever plan.',
      'We read what successful people say about {topic}, and then what they do. The second list is much shorter.',
    ],
    findings: [
      'What gets a **set time** gets done; what gets good intentions doesn’t',
      'Write it down: a number on paper weighs more than one in your head',
      'The first tenth of the effort gets you half the result',
      'Tell **one** person what you’re going to do, and by when',
    ],
    sections: [
      {
        heading: 'Where you stand',
        text: 'Before you change anything, just watch for two weeks. Write down where the hours, or the dollars, really go. Nobody likes the list, and everybody finds the same thing on it: one big item that gives little back.\n\nStart there. It hurts less than giving up coffee.',
        caption: 'Two weeks of honest notes.',
      },
      {
        heading: 'One thing at a time',
        text: 'Whether you’re a team, a family or on your own, you can only really push one thing. Pick it for a month, and put the rest on a list with a date. The list calms down everybody who’s afraid theirs will be forgotten.\n\nAt the end of the month, pick again. That’s the whole method.',
        caption: 'Many lights, one goal.',
      },
      {
        heading: 'Put it on autopilot',
        text: 'Good systems don’t need willpower. Nobody misses money that moves to savings on the first of the month. A book on the pillow gets read. A meeting with an end time gets to the point.\n\nWith every good habit, ask how it could happen without you.',
        caption: 'A straight road doesn’t need much steering.',
      },
      {
        heading: 'When it stalls',
        text: 'It will, usually in week six. Make the next step smaller, not the goal. Then look at how far you’ve come: we’re good at seeing the gap and bad at seeing the road.\n\nTake a day off before you need one.',
        caption: 'Growth you don’t notice from day to day.',
      },
    ],
    options: {
      head: ['', 'Effort', 'Shows after', 'Risk', 'Good for'],
      rows: [
        ['**Small and daily**', '15 min a day', '6 weeks', 'none', 'almost everybody'],
        ['**One big push**', '2 weekends', '1 week', 'burnout', 'things with a deadline'],
        ['**With a coach**', '1 h a week', '4 weeks', 'the cost', 'people who are stuck'],
        ['**Wait and see**', 'none', 'never', 'regret', 'nobody we asked'],
      ],
    },
    shares: {
      question: 'What helped most, in hindsight',
      answers: [
        ['Starting earlier', 39],
        ['A set time', 28],
        ['Asking for help', 22],
        ['The perfect tool', 11],
      ],
    },
    steps: [
      ['Today', 'Pick one thing, and tell somebody'],
      ['Two weeks', 'Write down what really happens'],
      ['A month', 'Put the best habit on autopilot'],
      ['Three months', 'Look back, keep half, drop half'],
    ],
    sources: [
      { title: 'The boring year', site: 'Compound Letters', quote: 'On the last day, it looked like luck.' },
      {
        title: 'Meetings that end',
        site: 'The Short Agenda',
        quote: 'We didn’t need better ideas. We needed fewer of them at once.',
      },
      {
        title: 'The list nobody likes',
        site: 'Plain Numbers',
        quote: 'I thought it was the coffee. It was the car.',
      },
    ],
  },
  { about: /./, scenes: ['forms', 'mountains', 'city', 'desk', 'coast'], ...translationsFor('en').subject },
]

/** Returns the subject with the most matching words, or the one mentioned first. The last subject is the fallback. */
export function findSubject(topic: string): Subject {
  // The number of matches decides, and the position of the first one settles equal numbers. Take
  // "Dinner in Paris": food matches once at index 0 and weighs 1, travel matches once at index 10
  // and weighs 0.99, so food wins although travel comes earlier in the list. In "Weekend trip with
  // cake", travel has two matches from index 0 and weighs 2, against 0.982 for the cake at index
  // 18.
  const weights = subjectPatterns.map(([subject, pattern]) => {
    // `matchAll` throws a `TypeError` for a pattern without the `g` flag, which `subjectPatterns`
    // adds. It works on a copy of the pattern, so the shared patterns keep no position from one
    // title to the next. It returns an iterator, which is spread into an array because both the
    // length and the first match are needed. Groups inside a pattern don't matter here, as nothing
    // reads them.
    const matches = [...topic.matchAll(pattern)]
    // Without a match, both parts are 0 and so is the weight, never negative. Dividing by 1000
    // keeps the deduction below one match as long as the first match starts before index 1000; a
    // single match at exactly 1000 would weigh 0, the same as none. The index counts UTF-16 units,
    // so most emoji take up two or more. `as const` keeps the pair a tuple, so that the subject
    // and the number have their own types below.
    return [subject, matches.length - (matches[0]?.index ?? 0) / 1000] as const
  })
  // Because of the strict `>`, the earlier subject stays when weights are equal. If nothing
  // matches, this yields the first subject with weight 0, which is no real choice and is sorted
  // out in the next step. `reduce` has no initial value and would throw for an empty list, so at
  // least one subject is needed besides the fallback.
  const [subject, weight] = weights.reduce((best, next) => (next[1] > best[1] ? next : best))
  // A weight of 0 means that no pattern matched, as for "Why?" or an empty title. Without this
  // check, such titles would get the first subject and its texts about celebrations. The `!` holds
  // because `subjects` is never empty.
  return weight > 0 ? subject : subjects.at(-1)!
}

/**
 * Made once, when the module loads, instead of for every title. The fallback has to be left out:
 * its `/./` would match each character, so "Coffee" would give it six matches against one for
 * food, and it would win nearly always. `new RegExp` takes the source of `about` and replaces its
 * flags: `g` is required by `matchAll`, and `i` makes capitals irrelevant. The constant stands
 * below `findSubject`, which works since the function reads it when called; a call before this
 * line has run would throw a `ReferenceError`.
 */
const subjectPatterns = subjects
  .slice(0, -1)
  .map((subject) => [subject, new RegExp(subject.about, 'gi')] as const)
