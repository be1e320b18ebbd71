interface Option {
  name: string
  key: string
}

const named = (...names: string[]): Option[] => names.map((name) => ({ name, key: name }))

/** What a group can choose for the assistant. The app finds the icons by these keys. */
export const personaOptions: Record<string, Option[]> = {
  MBTI: named(
    ...['INTJ', 'INTP', 'ENTJ', 'ENTP', 'INFJ', 'INFP', 'ENFJ', 'ENFP'],
    ...['ISTJ', 'ISFJ', 'ESTJ', 'ESFJ', 'ISTP', 'ISFP', 'ESTP', 'ESFP'],
  ),
  Zodiac: named(
    ...['Aries', 'Taurus', 'Gemini', 'Cancer', 'Leo', 'Virgo'],
    ...['Libra', 'Scorpio', 'Sagittarius', 'Capricorn', 'Aquarius', 'Pisces'],
  ),
  Gender: named('Male', 'Female', 'Secret'),
  Tone: named('Friendly', 'Playful', 'Calm', 'Direct', 'Witty', 'Professional'),
}
