const before =
  /^[¿¡\s]*(?:(?:about|sobre|acerca del?|über|zum thema|sur|à propos d(?:e|es|u)|tentang|soal|mengenai|pasal|tungkol (?:sa|kay)|về)(?!\p{L})|เกี่ยวกับ|เรื่อง|关于|有关)?\s*/iu
const after = /(?:について|に関して|에 대해서?|에 관해서?)?[\s?？]*$/u

/** Removes prepositions and question marks, so that the topic fits into a sentence: "¿Sobre gatos?" becomes "gatos". */
export const topicIn = (text: string) => text.replace(before, '').replace(after, '')
