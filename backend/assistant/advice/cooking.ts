import { yes } from '../languages/yes'
import { more, type Saying } from '../Saying'

interface Dish {
  text: string
  shopping: string[]
  hasMeat?: true
}

const dishes: Dish[] = [
  {
    text: 'How about **lemon butter pasta**? It takes 15 minutes and one pan.\n\n1. Boil 400 g of spaghetti and keep a cup of the water\n2. Melt 60 g of butter with the zest of two lemons and plenty of black pepper\n3. Toss everything with a handful of parmesan and the water until it turns glossy\n\nServes four. Add rocket on top and it counts as a salad.',
    shopping: ['400 g spaghetti', '60 g butter', '2 lemons', 'Parmesan', 'Rocket'],
  },
  {
    text: 'A **build-your-own taco table** makes everybody happy:\n\n- *Warm*: black beans with cumin, roasted peppers, chicken\n- *Fresh*: lime, coriander, radish, pickled onions\n- *Creamy*: avocado with salt, sour cream\n\nFor six people you need about 18 tortillas.',
    shopping: [
      '18 tortillas',
      '2 tins of black beans',
      '4 peppers',
      '600 g chicken',
      '3 limes',
      '3 avocados',
      'Sour cream',
    ],
    hasMeat: true,
  },
  {
    text: 'A **chickpea curry** forgives everything:\n\n1. Fry an onion, garlic and ginger until they smell good\n2. Two spoons of curry powder, one minute\n3. Two tins of chickpeas, one of tomatoes, one of coconut milk, 20 minutes\n\nRice beside it, and there is enough for tomorrow.',
    shopping: [
      '1 onion, garlic, ginger',
      'Curry powder',
      '2 tins of chickpeas',
      '1 tin of tomatoes',
      '1 tin of coconut milk',
      'Rice',
    ],
  },
  {
    text: '**Everything on one tray**: potatoes, carrots and chicken thighs, oil, salt, a lemon in quarters. 45 minutes at 200 °C, and nobody has to stand beside it.',
    shopping: ['1 kg potatoes', '4 carrots', '8 chicken thighs', '1 lemon'],
    hasMeat: true,
  },
]

const meatless = /\b(?:vegetarian|veggie|vegan|meatless|(?:without|no) meat)\b/i

export function cook(question: string, turn = 0): Saying {
  const isMeatless = meatless.test(question)
  const fitting = isMeatless ? dishes.filter(({ hasMeat }) => !hasMeat) : dishes
  const { text, shopping } = fitting[turn % fitting.length]!
  return {
    text,
    question: 'Shall I write the shopping list?',
    next: [
      { words: meatless, answer: (reply) => cook(reply, turn + 1) },
      { words: more, answer: () => cook(question, turn + 1) },
      { words: yes, answer: () => ({ text: shopping.map((item) => `- ${item}`).join('\n') }) },
    ],
  }
}
