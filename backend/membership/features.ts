import translations from './features.json'
import type { Plan } from './plans'

/** Videos that demonstrate a feature. Each one's poster image has the same name. */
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

/** Translated features of a plan. All plans have the same lines, so that users see the difference at a glance. */
export function describePlanFeatures(plan: Plan, language: string, origin: string) {
  const supportedLanguage = Object.hasOwn(translations, language)
    ? (language as keyof typeof translations)
    : 'en'
  const texts = translations[supportedLanguage]
  const numberFormat = new Intl.NumberFormat(supportedLanguage)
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
    const textKey = text === 'eachDay' && !Number.isFinite(dailyLimit) ? 'anyDay' : text
    const mediaUrl = `${origin}/files/plans/${video}`
    return {
      text: texts[textKey].replace('{n}', numberFormat.format(amounts[text])),
      ...(video && {
        icon_url: `${origin}/pictures/icon_plan_film.svg`,
        video_url: `${mediaUrl}.mp4`,
        first_image_url: `${mediaUrl}.jpg`,
        ...videos[video],
      }),
    }
  })
}
