/** In credits. */
export const taskPrices = { slides: 60, design: 20, research: 40, game: 10, gameVideo: 10 }

/** What is sold. The store has a product for each, with its own texts and prices. */
export interface Plan {
  id: string
  name: string
  level: number
  /** In months. */
  months: number
  productId: string
  /** In dollars; the store turns them into the buyer's own currency. */
  price: number
  /** For the first period of somebody who has never had a plan. */
  introPrice?: number
  /** Given anew each month. */
  monthlyCredits: number
  /** The most that may be spent in a day. */
  dailyLimit: number
  /** What the credits are enough for, if they are spent on nothing else. */
  quotas: {
    ai_slides_pages: number
    research_counts: number
    design_image_shots: number
    design_video_seconds: number
  }
}

export const freePlan = { name: 'Free', monthlyCredits: 0, dailyLimit: 500 }

const basic = { name: 'Basic', level: 1, monthlyCredits: 1500, dailyLimit: 1000, quotas: quotasFor(1500) }
const plus = {
  name: 'Plus',
  level: 2,
  monthlyCredits: 6000,
  dailyLimit: Number.POSITIVE_INFINITY,
  quotas: quotasFor(6000),
}

export const plans: readonly Plan[] = [
  { ...basic, id: '101', months: 1, productId: 'basic_monthly', price: 4.99 },
  { ...basic, id: '112', months: 12, productId: 'basic_yearly', price: 47.99 },
  { ...plus, id: '201', months: 1, productId: 'plus_monthly', price: 9.99 },
  { ...plus, id: '203', months: 3, productId: 'plus_quarterly', price: 26.99 },
  { ...plus, id: '212', months: 12, productId: 'plus_yearly', price: 95.99, introPrice: 71.99 },
]

/** A deck has ten pages, a film six seconds. */
function quotasFor(credits: number): Plan['quotas'] {
  const times = (task: keyof typeof taskPrices) => Math.floor(credits / taskPrices[task])
  return {
    ai_slides_pages: times('slides') * 10,
    research_counts: times('research'),
    design_image_shots: times('design'),
    design_video_seconds: times('design') * 6,
  }
}

export const planOf = (productId: string): Plan | undefined =>
  plans.find((plan) => plan.productId === productId)
