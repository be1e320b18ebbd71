/** Traits that groups can choose for the assistant. The app's icons have the same keys, which are the English names. */
export const personaTraitOptions: Record<string, readonly string[]> = {
  MBTI: [
    ...['INTJ', 'INTP', 'ENTJ', 'ENTP', 'INFJ', 'INFP', 'ENFJ', 'ENFP'],
    ...['ISTJ', 'ISFJ', 'ESTJ', 'ESFJ', 'ISTP', 'ISFP', 'ESTP', 'ESFP'],
  ],
  Zodiac: [
    ...['Aries', 'Taurus', 'Gemini', 'Cancer', 'Leo', 'Virgo'],
    ...['Libra', 'Scorpio', 'Sagittarius', 'Capricorn', 'Aquarius', 'Pisces'],
  ],
  Gender: ['Male', 'Female', 'Secret'],
  Tone: ['Friendly', 'Playful', 'Calm', 'Direct', 'Witty', 'Professional'],
}
