const leadingPrepositions = [
  'about',
  'sobre|acerca del?|de(?= u[nm]a? )',
  'sur|à propos d(?:e|es|u)',
  'über den(?! \\S+en )|(?:(?:irgend|et)?was )?über|(?:irgend|et)?was (?:mit|zu)|es geht um|zum thema',
  'tentang|soal|mengenai|pasal',
  'tungkol (?:sa|kay)',
  'về',
].join('|')
/** For languages without spaces between words. */
const unspacedPrepositions = ['(?:เอา)?(?:เกี่ยวกับ)?เรื่อง|เกี่ยวกับ', '关于|有关|请问'].join('|')
const trailingParticles = [
  'について|に関して|[でを]お願い(?:します)?|がいい(?:です)?(?![?？])|は(?=[?？])',
  '에 대해서?|에 관해서?|으?로 ?해 ?(?:줘|주세요)',
].join('|')

const topicPrefix = new RegExp(
  `^[¿¡\\s]*(?:(?:${leadingPrepositions})(?!\\p{L})|${unspacedPrepositions})?\\s*`,
  'iu',
)
const topicSuffix = new RegExp(`(?:${trailingParticles})?[\\s?？]*$`, 'u')

/** Removed, because the assistant adds its own quotes. */
const surroundingQuotes = /^[「『“]?([^「」『』“”]+)[」』”]$/u

/** Removes prepositions and question marks, so that the topic fits into a sentence: "¿Sobre gatos?" becomes "gatos". */
export const normalizeTopic = (text: string) =>
  text
    .replace(surroundingQuotes, '$1')
    .replace(/^关于(.+)的$/su, '$1')
    .replace(topicPrefix, '')
    .replace(topicSuffix, '')
