/** Converts Chinese characters to pinyin without tones. Other characters stay as they are. */
export interface Pinyin {
  full(text: string): string
  initials(text: string): string
}

/** Loads a large dictionary. Call this only if there is Chinese text. */
export async function loadPinyin(): Promise<Pinyin> {
  const { pinyin } = await import('pinyin-pro')
  const options = { toneType: 'none', separator: '', nonZh: 'consecutive', surname: 'head' } as const
  // Skip other texts: looking them up is slow, too.
  return {
    full: (text) => (hasChinese(text) ? pinyin(text, options) : text),
    initials: (text) => (hasChinese(text) ? pinyin(text, { ...options, pattern: 'first' }) : text),
  }
}

export const hasChinese = (text: string): boolean => /\p{Script=Han}/u.test(text)
