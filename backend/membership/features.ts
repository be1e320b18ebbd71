import translations from './features.json'
import type { Plan } from './plans'

/** A film that shows what a line says; its first picture has the same name. */
const films = {
  slides: { width: 960, height: 540 },
  research: { width: 960, height: 540 },
  pictures: { width: 540, height: 960 },
}

type Text = keyof typeof translations.en
const features: { text: Text; film?: keyof typeof films }[] = [
  { text: 'credits' },
  { text: 'slides', film: 'slides' },
  { text: 'research', film: 'research' },
  { text: 'pictures', film: 'pictures' },
  { text: 'eachDay' },
]

/** What a plan brings, in the person's language: the same lines for each, so that the difference is seen at a glance. */
export function featuresOf(plan: Plan, language: string, origin: string) {
  const known = Object.hasOwn(translations, language) ? (language as keyof typeof translations) : 'en'
  const texts = translations[known]
  const number = new Intl.NumberFormat(known)
  const { credits, eachDay, quotas } = plan
  const amounts: Record<Text, number> = {
    credits,
    slides: quotas.ai_slides_pages,
    research: quotas.research_counts,
    pictures: quotas.design_image_shots,
    eachDay,
    anyDay: 0,
  }
  return features.map(({ text, film }) => {
    const chosen = text === 'eachDay' && !Number.isFinite(eachDay) ? 'anyDay' : text
    const files = `${origin}/files/plans/${film}`
    return {
      text: texts[chosen].replace('{n}', number.format(amounts[text])),
      ...(film && {
        icon_url: `${origin}/pictures/icon_plan_film.svg`,
        video_url: `${files}.mp4`,
        first_image_url: `${files}.jpg`,
        ...films[film],
      }),
    }
  })
}
