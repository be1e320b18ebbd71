/** Of scripts in which nothing is joined to a word, as "and" is in Arabic. */
export const part = '[\\p{sc=Latn}\\p{sc=Grek}\\p{sc=Cyrl}\\p{N}]'
const operand = `(?:${part}|[)）\\]%\\p{Sc}])`

/** Stars that stress nothing. */
const otherStars = new RegExp(
  [
    // Files: "*.jpg", "*.*", but not "**.env**"
    '(?<!(?<!\\*)\\*)\\*(?=\\.[\\w*])',
    // Footnotes: "(*)"
    '(?<=[(（])\\*(?=[)）])',
    // Numbers that are partly hidden: "138****5678"
    '\\*{4,}',
    // Sums: "2*3", "(a+b)*(c+d)"
    '(?<=\\d)\\*(?=-?\\d)|(?<=[)）])\\*(?=[(（])',
    // Powers: "a**2", but not the end of "**a**2"
    `\\*\\*(?=-?\\d+(?![\\d*]))(?<=${operand}\\*\\*)(?<!(?<!${operand})\\*\\*[^*]+\\*\\*)`,
    // Within words: "amig*s", "a*b", but not the end of "*cat*s"
    `\\*(?=${part})(?<=${operand}\\*)(?<!(?<!${operand})\\*[^\\s*]+\\*)`,
  ].join('|'),
  'gu',
)

/** A Markdown text in which another sign, by itself a letter, stands for each star that is no mark. */
export const withoutOtherStars = (text: string, sign = 'a'): string =>
  text.replace(otherStars, (stars) => sign.repeat(stars.length))
