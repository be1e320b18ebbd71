/** In credits. */
export const creditsPerTask = { slides: 60, design: 20, research: 40, game: 10, gameVideo: 10 }

/** The app store has a product for each plan, with its own texts and prices. */
export interface Plan {
  id: string
  name: string
  level: number
  /** Length of the billing period. */
  months: number
  productId: string
  /** In US dollars. The store converts them to the buyer's currency. */
  price: number
  /** For the first billing period of users who have never had a plan. */
  introPrice?: number
  monthlyCredits: number
  /** Credits that a user can spend per day. */
  dailyLimit: number
  /** How much the monthly credits are enough for, if all of them are spent on the same thing. */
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

/** A slide deck has ten pages, a video is six seconds long. */
function quotasFor(credits: number): Plan['quotas'] {
  const countFor = (task: keyof typeof creditsPerTask) => Math.floor(credits / creditsPerTask[task])
  return {
    ai_slides_pages: countFor('slides') * 10,
    research_counts: countFor('research'),
    design_image_shots: countFor('design'),
    design_video_seconds: countFor('design') * 6,
  }
}

export const planByProductId = (productId: string): Plan | undefined =>
  plans.find((plan) => plan.productId === productId)
