import translations from './features.json'
import type { Plan } from './plans'

/** A film that shows what a line says; its first picture has the same name. */
const videos = {
  slides: { width: 960, height: 540 },
  research: { width: 960, height: 540 },
  pictures: { width: 540, height: 960 },
}

type TextKey = keyof typeof translations.en
const features: { text: TextKey; video?: keyof typeof videos }[] = [
  { text: 'credits' },
  { text: 'slides', video: 'slides' },
  { text: 'research', video: 'research' },
  { text: 'pictures', video: 'pictures' },
  { text: 'eachDay' },
]

/** What a plan brings, in the person's language: the same lines for each, so that the difference is seen at a glance. */
export function featuresOf(plan: Plan, language: string, origin: string) {
  const known = Object.hasOwn(translations, language) ? (language as keyof typeof translations) : 'en'
  const texts = translations[known]
  const number = new Intl.NumberFormat(known)
  const { monthlyCredits, dailyLimit, quotas } = plan
  const amounts: Record<TextKey, number> = {
    credits: monthlyCredits,
    slides: quotas.ai_slides_pages,
    research: quotas.research_counts,
    pictures: quotas.design_image_shots,
    eachDay: dailyLimit,
    anyDay: 0,
  }
  return features.map(({ text, video }) => {
    const chosen = text === 'eachDay' && !Number.isFinite(dailyLimit) ? 'anyDay' : text
    const files = `${origin}/files/plans/${video}`
    return {
      text: texts[chosen].replace('{n}', number.format(amounts[text])),
      ...(video && {
        icon_url: `${origin}/pictures/icon_plan_film.svg`,
        video_url: `${files}.mp4`,
        first_image_url: `${files}.jpg`,
        ...videos[video],
      }),
    }
  })
}
