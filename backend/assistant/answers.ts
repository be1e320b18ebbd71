/*
 * Answers a question with prepared texts, chosen by the first pattern that matches, and moves on
 * to the next text when the same list comes up again. `Answers.to` leads the way: English goes
 * through the topics and then the general rows, while other languages choose between thanks, a
 * greeting and everything else. The chosen list then gives its next entry, which may be a function
 * that works with the question. The name is filled in last. The turns belong to one `Answers`
 * object, so another object starts from the first texts again.
 */
import { speechIn } from './languages/speech'
import type { Question } from './Scene'

/**
 * A row pairs a pattern with the list it leads to. The list must not be empty, because the turn is
 * taken modulo its length. The patterns should stay without the `g` flag, which would make `test`
 * remember a position from one question to the next.
 */
interface Topic {
  about: RegExp
  /** Taken in turn, so that asking again brings something new. `{name}` is who asks. */
  answers: (string | ((question: string) => string))[]
}

/**
 * Each row fills the morning, afternoon and evening columns, so it needs exactly three parts. The
 * number of rows is also the longest plan that `planTrip` can show.
 */
const days = [
  ['Arrive, long breakfast', 'The old town on foot', 'Dinner near the water'],
  ['A market and a museum', 'Coffee, then nothing', 'Live music'],
  ['A walk with a view', 'Whatever the locals do', 'The place you liked best'],
  ['Out of town by train', 'Swim, or a lazy lunch', 'Cook together'],
  ['Sleep in', 'Last souvenirs', 'Home, slowly'],
]

const tripQuestions =
  'Three questions will shape the whole trip:\n\n1. **Pace**: see a lot, or wake up late?\n2. **Budget**: what should a day cost each of you?\n3. **One must**: what does every one of you want to have done?\n\nAnswer in a word each and I will draft the days around it.'

/** For the place and the time that somebody names, as far as they do. */
function planTrip(question: string): string {
  // Capital letters tell a place from other words, which is why this pattern doesn’t ignore case.
  // “A trip to New York in May” gives “New York”: the name ends where a word starts with a small
  // letter. Months, weekdays and “I” are capitalized without being places, so they are excluded
  // after the preposition.
  const place =
    /\b(?:to|in|around|visit|for|through) (?!(?:January|February|March|April|May|June|July|August|September|October|November|December|\w+day|I)\b)(\p{Lu}[\p{L}’'-]+(?: \p{Lu}[\p{L}’'-]+)*)/u.exec(
      question,
    )?.[1]
  // Without a place there is nothing to put above a table, so the questions come first.
  if (!place) return tripQuestions
  // Without digits, `Number(undefined)` is NaN, which counts as false here just like 0. The
  // weekend then gives 2 and anything else 3.
  const count =
    Number(/(\d+)[ -]?(?:days?|nights?)/i.exec(question)?.[1]) || (/weekend/i.test(question) ? 2 : 3)
  // Keeps the count between one and the number of rows, so “12 days in Rome” shows five.
  const rows = days
    .slice(0, Math.max(1, Math.min(days.length, count)))
    .map((parts, i) => `| **${i + 1}** | ${parts.join(' | ')} |`)
  // The last sentence tells people what to write next. Nothing is started from here.
  return `**${place}**, with room for surprises:\n\n| Day | Morning | Afternoon | Evening |\n|---|---|---|---|\n${rows.join('\n')}\n\nSay *“research ${place}”*, and I look into the best season, the way there and where to stay.`
}

/** Of two things that somebody can't decide between. */
const pair =
  /(?:which (?:one )?is better,?|compare|between|better[,:]?|should (?:i|we) (?:take|get|buy|choose|go to|go for)|^)\s*(?:the |a |an )?(.{2,40}?),? (?:and|or|vs\.?|versus|with) (?:the |a |an )?(.{2,40}?)(?: for (?:me|us))?[?.!]*$/i

/**
 * Asks the same three questions about any two things, and doesn’t judge between them. If the
 * pattern can’t tell the two apart, the defaults keep the sentences readable.
 */
function weigh(question: string): string {
  // “Should we take the train or a bus?” gives “train” and “bus”. The articles and the question
  // mark stay outside the groups, and each thing may have 2 to 40 characters.
  const [, one = 'the first', other = 'the second'] = pair.exec(question) ?? []
  // Only the heading gets a capital letter. The suggested request for research repeats the first
  // thing as it was typed.
  return `**${one.charAt(0).toUpperCase() + one.slice(1)}** or **${other}**? I would put three questions to both:\n\n| | Ask |\n|---|---|\n| **Money** | What does it cost after a year, not today? |\n| **Time** | Which one is easier on an ordinary Tuesday? |\n| **Regret** | Which one would you miss? |\n\nStill level? Take the one that is easier to undo. Say *“research ${one} or ${other}”* for a comparison with sources.`
}

/**
 * The order decides, since the first match wins. “Hi, what’s for dinner?” is greeted and gets no
 * recipe, because the greeting stands above the cooking. Comparisons come first, so that “Should
 * we eat pasta or pizza?” is weighed and not taken for a question about food. The row for
 * decisions near the end gets what is left, such as “Is it better to wait?”. A new row with common
 * words belongs below the more specific ones.
 */
const topics: Topic[] = [
  {
    about: /^compare\b|\b(?:vs|versus)\b|^which (?:one )?is better|^should (?:i|we) .+ or\b/i,
    answers: [weigh],
  },
  {
    about: /^(hi|hey|hello|good (morning|evening|afternoon)|yo)\b/i,
    answers: [
      'Hi {name}! Good to see you. What are we working on today?',
      'Hey {name} 👋 I have caught up on the chat. Want a summary, or do you have something new?',
    ],
  },
  {
    about: /\b(thanks|thank you|thx|perfect|great job|well done)\b/i,
    answers: [
      'Any time, {name}!',
      'Happy to help 😊 Just mention me when there is more.',
      'You are welcome!',
    ],
  },
  {
    about: /\b(who are you|what can you do|help me$|^help$)/i,
    answers: [
      'I am **Zorvi**, the member of this group who never sleeps. I can:\n\n- **answer** questions and settle friendly arguments\n- **plan** trips, dinners and to-do lists with everybody\n- **research** a topic and bring back a report with sources\n- make **slides**, pictures and short films\n\nMention me with a sentence in your own words. For example: *“research the best time to see the northern lights”*.',
    ],
  },
  {
    about: /\b(joke|funny|make (me|us) laugh)\b/i,
    answers: [
      'Why did the group chat break up?\n\nToo many *unresolved threads*.',
      'I asked the calendar for a day off. It said its days are numbered.',
      'My favourite exercise is running… late. Ask {name}.',
    ],
  },
  {
    about: /\b(cook|dinner|lunch|recipe|breakfast|eat|hungry|supper)\b/i,
    answers: [
      'How about **lemon butter pasta**? It takes 15 minutes and one pan.\n\n1. Boil 400 g of spaghetti and keep a cup of the water\n2. Melt 60 g of butter with the zest of two lemons and plenty of black pepper\n3. Toss everything with a handful of parmesan and the water until it turns glossy\n\nServes four. Add rocket on top and it counts as a salad.',
      'A **build-your-own taco table** makes everybody happy:\n\n- *Warm*: black beans with cumin, roasted peppers, chicken or halloumi\n- *Fresh*: lime, coriander, radish, pickled onions\n- *Creamy*: avocado with salt, sour cream\n\nFor six people you need about 18 tortillas. Shall I turn this into a shopping list?',
    ],
  },
  {
    about: /\b(trip|travel|holiday|vacation|visit|weekend|city|flight|itinerary)\b/i,
    answers: [planTrip],
  },
  {
    about: /\b(gift|present|birthday|anniversary)\b/i,
    answers: [
      'The best presents save somebody a decision. Three ideas for different budgets:\n\n- **Under 20**: a framed photo of an evening you shared, with the date on the back\n- **Around 50**: a cooking class or a pottery hour, booked for a real date\n- **Together**: one good thing from everybody, such as the headphones they keep looking at\n\nWhat do they do on a free Sunday? That usually decides it.',
    ],
  },
  {
    about: /\b(run|running|workout|gym|train(ing)?|fit|marathon|exercise)\b/i,
    answers: [
      'Start easier than you think you should. A week that works for most people:\n\n- **Tuesday**: 25 minutes easy. You can talk in full sentences\n- **Thursday**: 10 minutes easy, 6 × 1 minute brisk, 10 minutes easy\n- **Sunday**: 40 minutes slow, with somebody you like\n\nAdd five minutes to the Sunday run each week. If something hurts for more than two days, rest it.',
    ],
  },
  {
    about: /\b(film|movie|series|watch|show|netflix|cinema)\b/i,
    answers: [
      'Let us settle it fairly. Everybody names **one film they would love** and **one they could not stand**. I strike out the second list and draw from the first.\n\nWho starts?',
      'For a group that never agrees, a **clever heist film** nearly always wins: quick, funny, nobody has to cry. If you would rather feel something, take a small road movie and bring tissues.',
    ],
  },
  {
    about: /\b(learn|study|exam|school|language|practice|practise)\b/i,
    answers: [
      'Short and often beats long and rarely. Try this for two weeks:\n\n1. **20 minutes a day**, at the same time, phone in another room\n2. End by writing down **three things from memory**. That is the part that makes it stick\n3. Every fourth day, only repeat\n\nTell me the subject and the date, and I will break it into days for you.',
    ],
  },
  {
    about: /\b(email|write|letter|invitation|invite|text to|draft|caption)\b/i,
    answers: [
      'Here is a draft you can send as it is:\n\n> Hi everybody,\n>\n> we would love to have you with us on **Saturday at 7 pm**. There will be food, music and no speeches. Bring only yourselves, and tell us by Thursday if you can make it.\n>\n> See you soon!\n\nI can make it *shorter*, *more formal* or *funnier*. Which one?',
    ],
  },
  {
    about: /\b(money|budget|split|bill|cost|pay|owe|expensive|rent)\b/i,
    answers: [
      'The simplest fair way is to let everybody pay as it comes and settle **once** at the end:\n\n| | Paid | Share | Result |\n|---|---:|---:|---:|\n| Person A | 120 | 80 | **gets 40** |\n| Person B | 70 | 80 | pays 10 |\n| Person C | 50 | 80 | pays 30 |\n\nSend me who paid what, and I will do the sums.',
    ],
  },
  {
    about: /\b(pack|packing|bring|checklist|list)\b/i,
    answers: [
      'A list for four days with hand luggage only:\n\n- **Wear**: comfortable shoes, a layer for the evening\n- **Pack**: 4 tops, 2 bottoms, 5 pairs of socks, swimwear, a scarf\n- **Small things**: charger, adapter, painkillers, earplugs\n- **Papers**: passport, insurance card, tickets saved offline\n\nRoll the clothes, and leave a third of the bag empty for the way back.',
    ],
  },
  {
    about: /\b(tired|sleep|stress(ed)?|anxious|sad|overwhelmed|burn ?out)\b/i,
    answers: [
      'That sounds like a lot, {name}. Two small things that help many people today, not next week:\n\n- Write down everything that is on your mind, then circle the **one** thing that cannot wait\n- Take ten minutes outside without the phone\n\nAnd tell somebody in this group how you are. If it stays heavy for more than a couple of weeks, a doctor is the right person to talk to.',
    ],
  },
  {
    about: /\b(code|function|javascript|typescript|python|regex|bug)\b/i,
    answers: [
      'Here is a small, tested way to do it:\n\n```ts\n/** Groups items by what `keyOf` says of them. */\nfunction groupBy<T>(items: T[], keyOf: (item: T) => string) {\n  const groups = new Map<string, T[]>()\n  for (const item of items) {\n    const key = keyOf(item)\n    groups.set(key, [...(groups.get(key) ?? []), item])\n  }\n  return groups\n}\n```\n\nIt keeps the order in which the keys first appear. If you paste your own code, I will look for the bug with you.',
    ],
  },
  {
    about: /\b(should (i|we)|or not|better|decide|choose|versus|vs)\b/i,
    answers: [
      'Try the **ten-ten-ten** test. How will you feel about each choice in ten minutes, in ten months and in ten years?\n\nIf two of the three answers point the same way, that is your decision. If not, take the choice that is easier to undo.\n\nWhat does your gut say, {name}?',
      'Let me put it on the table:\n\n- **For it**: you keep coming back to the idea, and the cost is known\n- **Against it**: it takes time from something you have promised already\n\nMy suggestion: try the smallest version of it this week and decide after that.',
    ],
  },
]

const general: Topic[] = [
  {
    about: /^how\b/i,
    answers: [
      'The short way: **start with the smallest part that you can finish today**, then let what you learn decide the next one.\n\n1. Write down what “done” looks like in one sentence\n2. List what is in the way, and cross out what does not matter\n3. Do the first step now, even badly\n\nGive me a few details and I will make the steps concrete.',
      'In three steps:\n\n1. **Prepare**: gather what you need and set a time limit\n2. **Do one round** from start to end without polishing\n3. **Improve** the weakest part only\n\nMost people get stuck between one and two. Where are you right now, {name}?',
    ],
  },
  {
    about: /^why\b/i,
    answers: [
      'Usually there are two reasons, and the obvious one is the smaller of them.\n\n**What you see** is the last step of a chain. **What causes it** tends to be a habit or an old decision that nobody has looked at since.\n\nI can research it properly, with sources. Just say *“research”* and the topic.',
    ],
  },
  {
    about: /^(when|where|who|which|what)\b/i,
    answers: [
      'It depends on one thing: what matters most to you here, **time**, **money** or **quality**? Tell me which, and I will narrow it down to one answer instead of five.\n\nIf you need facts and numbers, say *“search”* and the topic, and I will bring the sources.',
      'My best answer in one line: take the option that you could explain to a friend without a “but”.\n\nWant me to look up the details? Say *“search”* and what you need to know.',
    ],
  },
  {
    about: /./,
    answers: [
      'Good thought, {name}. If I were to turn it into a plan:\n\n- **Now**: agree on who is in\n- **This week**: pick a date and one person who keeps an eye on it\n- **Then**: I remind everybody the day before\n\nShall I write down the tasks?',
      'I like where this is going. What would make it a clear **yes** for everybody here? Let us start from that.',
      'Noted! Here is what I would add: keep it small, keep it *this week*, and let somebody other than {name} bring the snacks.',
    ],
  },
]

/**
 * Looks at the start of the text and often at just the beginning of a word, so “buen[oa]s” is
 * enough for “buenos días”. There is no `\b` at the end, since in JavaScript it goes by ASCII
 * letters and wouldn’t find the end of a word in Thai or Japanese.
 */
const hello =
  /^(?:hola|buen[oa]s|oi|olá|bom dia|salut|bonjour|coucou|hallo|hey|guten|halo|hai|selamat|kumusta|xin chào|chào|こんにちは|やあ|おはよう|안녕|你好|嗨|สวัสดี|หวัดดี)/i
/**
 * May match anywhere, as thanks often come after something else. Stems cover several forms:
 * “obrigad” finds both “obrigado” and “obrigada”.
 */
const thanks =
  /gracias|obrigad|merci|danke|terima kasih|makasih|salamat|cảm ơn|ありがとう|고마|감사|谢谢|ขอบคุณ/i

/** Words that fit the question, other ones when it is asked again. */
export class Answers {
  /**
   * The keys are the lists themselves, compared by identity. All questions that lead to the same
   * list share its count, so “hi” followed by “hello” brings the first greeting and then the
   * second.
   */
  private readonly turns = new Map<object, number>()

  /**
   * Each call uses up a turn, so calling this twice for one question gives two different texts
   * where the list has more than one. Whoever needs the text again has to keep it.
   */
  to({ text, language }: Pick<Question, 'text' | 'language'>, name: string): string {
    const answer = this.next(language === 'en' ? inEnglish(text) : inOthers(text, language))
    // The name goes in after a function has run, so `{name}` also works in the texts that
    // functions return.
    return (typeof answer === 'string' ? answer : answer(text)).replaceAll('{name}', name)
  }

  /**
   * Goes through a list in order and starts over at its end. With three jokes, the turns 0, 1 and
   * 2 take one each, and turn 3 is back at 3 % 3 = 0. A list with one entry repeats it, but if
   * that is a function, its text still changes with the question.
   */
  private next(answers: Topic['answers']): Topic['answers'][number] {
    const turn = this.turns.get(answers) ?? 0
    // Saves the raised count before returning, and never resets it. The modulo below keeps the
    // index in range.
    this.turns.set(answers, turn + 1)
    return answers[turn % answers.length]!
  }
}

/**
 * The rows are spread into a new array for each search, but their lists stay the same objects,
 * which the count of turns relies on. An empty text matches no pattern, not even the one for any
 * character, and gets the last general row through the fallback.
 */
const inEnglish = (text: string) =>
  ([...topics, ...general].find(({ about }) => about.test(text)) ?? general.at(-1)!).answers

/**
 * There are no topics here, just three lists for each language. For the answers to alternate,
 * `speechIn` has to return the same arrays each time: new ones would be unknown to the count of
 * turns and start at their first text.
 */
function inOthers(text: string, language: Question['language']): string[] {
  const { answers } = speechIn(language)
  // Tested before the greeting, so “Hola, gracias” is answered as thanks.
  if (thanks.test(text)) return answers.thanks
  return hello.test(text) ? answers.hello : answers.other
}
