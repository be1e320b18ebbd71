interface Rect {
  x: number
  y: number
  w: number
  h: number
}

export interface Box extends Rect {
  kind: 'box'
  fill: string
  radius?: number
  opacity?: number
  /** Grows to its width when the page opens. */
  grows?: boolean
}

export interface TextBox extends Omit<Rect, 'h'> {
  kind: 'words'
  text: string
  size: number
  color: string
  font?: 'serif' | 'sans' | 'bold'
  leading?: number
  align?: 'left' | 'right' | 'center'
  isHeading?: boolean
  /** Only set if the text isn't in the deck's language. */
  language?: string
}

export interface Image extends Rect {
  kind: 'image'
  url: string
  radius?: number
}

/** A slide of 1280 × 720 px, which can be rendered as HTML and as a PDF page. */
export interface Slide {
  background: string
  elements: (Box | TextBox | Image)[]
}

/** HTML and PDF use the same fonts, so that lines break at the same words. */
export const fonts = {
  serif: { family: 'DM Serif Display', weight: 400, file: 'dm-serif-display' },
  sans: { family: 'DM Sans', weight: 400, file: 'dm-sans' },
  bold: { family: 'DM Sans', weight: 700, file: 'dm-sans' },
} as const

export const lineHeightOf = ({ font = 'sans', leading = font === 'serif' ? 1.12 : 1.45 }: TextBox) => leading
