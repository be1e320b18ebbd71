/** How Chinese characters are read, in Latin letters without tones. All others stay as they are. */
export interface Pinyin {
  full(text: string): string
  initials(text: string): string
}

/** Its dictionary is large: load it for texts that need it. */
export async function loadPinyin(): Promise<Pinyin> {
  const { pinyin } = await import('pinyin-pro')
  const options = { toneType: 'none', separator: '', nonZh: 'consecutive', surname: 'head' } as const
  // The dictionary takes its time also for texts that it leaves alone.
  return {
    full: (text) => (hasChinese(text) ? pinyin(text, options) : text),
    initials: (text) => (hasChinese(text) ? pinyin(text, { ...options, pattern: 'first' }) : text),
  }
}

export const hasChinese = (text: string): boolean => /\p{Script=Han}/u.test(text)
