/** Colors of a time of day. The farther away something is, the closer it gets to the color of `air`. */
export interface Palette {
  sky: [top: string, middle: string, low: string]
  /** Or the moon. */
  sun: string
  air: string
  land: string
  water: string
  /** For small eye-catchers. */
  accent: string
  /** Light in windows and lamps, which are dark without it. */
  lamp?: string
  stars: number
}

export const palettes: Palette[] = [
  {
    sky: ['#35417e', '#c9719c', '#ffc9a0'],
    sun: '#fff4da',
    air: '#d98fa8',
    land: '#2a2455',
    water: '#5d4a86',
    accent: '#ff8a66',
    lamp: '#ffd98c',
    stars: 18,
  },
  {
    sky: ['#2f7fc4', '#86c7ea', '#eaf6ee'],
    sun: '#fffdf0',
    air: '#b4dcdc',
    land: '#12504c',
    water: '#2b7fa0',
    accent: '#ff7450',
    stars: 0,
  },
  {
    sky: ['#1a1848', '#85397f', '#ff8d5e'],
    sun: '#ffe3b0',
    air: '#c25c7c',
    land: '#19123a',
    water: '#4a2a6b',
    accent: '#ffb14d',
    lamp: '#ffd27a',
    stars: 60,
  },
  {
    sky: ['#060a24', '#16205a', '#4b54a6'],
    sun: '#f6f0d8',
    air: '#46529c',
    land: '#070a22',
    water: '#131c4f',
    accent: '#ff8f7a',
    lamp: '#ffd57e',
    stars: 220,
  },
  {
    sky: ['#4f7c92', '#f0bf8a', '#ffedc4'],
    sun: '#fffaf0',
    air: '#eebb8c',
    land: '#3c2a3f',
    water: '#a4788a',
    accent: '#e2563f',
    stars: 0,
  },
]

/** Interpolates between two colors. `ratio` is 0 for `from` and 1 for `to`. */
export function mixColors(from: string, to: string, ratio: number): string {
  const channel = (color: string, index: number) => Number.parseInt(color.slice(index, index + 2), 16)
  const channels = [1, 3, 5].map((index) =>
    Math.round(channel(from, index) * (1 - ratio) + channel(to, index) * ratio),
  )
  return `#${channels.map((channel) => channel.toString(16).padStart(2, '0')).join('')}`
}
