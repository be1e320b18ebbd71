/*
 * Suggests a dish with its shopping list, and another one when somebody asks for more. The
 * question decides which dishes qualify, and `turn` walks through those. Diets and allergies that
 * the dishes aren’t marked for go to the general answer instead of a recipe. Nothing is stored
 * between replies: the question and the turn are passed on in the functions that wait for the next
 * one.
 */
import type { AssistantReply } from '../AssistantReply'
import { generalAnswer } from './generalAnswer'

interface Dish {
  text: string
  shopping: string[]
  /**
   * Has to be set on a dish with meat, because the vegetarian filter looks at this and not at the
   * text.
   */
  hasMeat?: true
}

const dishes: Dish[] = [
  {
    text: 'How about **lemon butter pasta**? It takes 15 minutes and one pan.\n\n1. Boil a pound of spaghetti and save a cup of the water\n2. Melt half a stick of butter with the zest of two lemons and plenty of black pepper\n3. Toss everything with a handful of parmesan and the water until it turns glossy\n\nServes four. Add arugula on top and it counts as a salad.',
    shopping: ['1 lb spaghetti', '1 stick of butter', '2 lemons', 'Parmesan', 'Arugula'],
  },
  {
    text: 'A **build-your-own taco bar** makes everybody happy:\n\n- *Warm*: black beans with cumin, roasted peppers, chicken\n- *Fresh*: lime, cilantro, radishes, pickled onions\n- *Creamy*: avocado with salt, sour cream\n\nFor six people, you’ll need about 18 tortillas.',
    shopping: [
      '18 tortillas',
      '2 cans of black beans',
      '4 bell peppers',
      '1½ lbs chicken',
      '3 limes',
      '3 avocados',
      'Sour cream',
    ],
    hasMeat: true,
  },
  {
    text: 'A **chickpea curry** forgives everything:\n\n1. Fry an onion, garlic and ginger until they smell good\n2. Stir in two tablespoons of curry powder for a minute\n3. Add two cans of chickpeas, one of tomatoes and one of coconut milk, and simmer for 20 minutes\n\nServe it with rice, and there’ll be enough for tomorrow.',
    shopping: [
      '1 onion, garlic, ginger',
      'Curry powder',
      '2 cans of chickpeas',
      '1 can of tomatoes',
      '1 can of coconut milk',
      'Rice',
    ],
  },
  {
    text: '**Everything on one sheet pan**: potatoes, carrots and chicken thighs, oil, salt, a lemon in quarters. 45 minutes at 400°F, and nobody has to stand there and stir.',
    shopping: ['2 lbs potatoes', '4 carrots', '8 chicken thighs', '1 lemon'],
    hasMeat: true,
  },
]

const vegetarianPattern = /\b(?:vegetarian|veggie|meatless|(?:without|no) meat)\b/i
/** Vegans and people with allergies can't eat some of these dishes. */
const specialDietPattern = /\b(?:vegan|allerg|intoleran|coeliac|celiac|gluten|lactose|dairy|nuts?\b)/i

export function suggestDish(question: string, turn = 0): AssistantReply {
  // Comes before the vegetarian test, so “vegetarian, but no nuts” gets the general answer and not
  // a meatless dish that was never checked for nuts.
  if (specialDietPattern.test(question)) return generalAnswer(question, 'en')
  const isMeatless = vegetarianPattern.test(question)
  const matchingDishes = isMeatless ? dishes.filter(({ hasMeat }) => !hasMeat) : dishes
  // Wraps around the dishes that are left. Two of the four are meatless, so turn 3 takes index 3 %
  // 2 = 1, the curry. At least one dish must stay without `hasMeat`, or there would be nothing to
  // take.
  const { text, shopping } = matchingDishes[turn % matchingDishes.length]!
  // Asking for more repeats the question and so keeps its filter. A vegetarian reply takes the
  // place of the question, and later turns stay meatless because of it.
  return {
    text,
    followUpQuestion: 'Want me to write the shopping list?',
    expectedReplies: [
      { pattern: specialDietPattern, respond: generalAnswer },
      { pattern: vegetarianPattern, respond: (reply) => suggestDish(reply, turn + 1) },
      { pattern: 'more', respond: () => suggestDish(question, turn + 1) },
      { pattern: 'yes', respond: () => ({ text: shopping.map((item) => `- ${item}`).join('\n') }) },
    ],
  }
}
