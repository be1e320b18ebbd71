import { mixColors, type Palette } from './Palette'

export const canvasWidth = 1200
export const canvasHeight = 800

/** Draws what most scenes have in common, as SVG. */
export class SceneCanvas {
  private gradientCount = 0

  constructor(
    readonly palette: Palette,
    readonly random: () => number,
    /** Position in a video, in seconds. Images show the first moment. */
    readonly time = 0,
  ) {}

  randomBetween(low: number, high: number): number {
    return low + this.random() * (high - low)
  }

  repeat<T>(count: number, create: (index: number) => T): T[] {
    return Array.from({ length: count }, (_, index) => create(index))
  }

  /** `distance` goes from 0 for the foreground to 1 for the horizon. */
  colorAtDistance(distance: number, color = this.palette.land): string {
    return mixColors(color, this.palette.air, distance)
  }

  /** Defines a gradient, vertical by default. `svg` is its definition, and `fill` refers to it. */
  gradient(
    stops: [color: string, opacity?: number][],
    openingTag = 'linearGradient x1="0" x2="0" y1="0" y2="1"',
  ) {
    const id = `g${this.gradientCount++}`
    const tag = openingTag.split(' ')[0]
    const stopElements = stops.map(
      ([color, opacity = 1], i) =>
        `<stop offset="${i / (stops.length - 1)}" stop-color="${color}" stop-opacity="${opacity}"/>`,
    )
    return { fill: `url(#${id})`, svg: `<${openingTag} id="${id}">${stopElements.join('')}</${tag}>` }
  }

  gradientRect(
    x: number,
    y: number,
    w: number,
    h: number,
    stops: [string, number?][],
    attributes = '',
  ): string {
    const { fill, svg } = this.gradient(stops)
    return `${svg}<rect x="${x}" y="${y}" width="${w}" height="${h}" fill="${fill}" ${attributes}/>`
  }

  glow(x: number, y: number, radius: number, color: string, strength = 0.9): string {
    const { fill, svg } = this.gradient(
      [
        [color, strength],
        [color, strength * 0.3],
        [color, 0],
      ],
      'radialGradient',
    )
    return `${svg}<circle cx="${x}" cy="${y}" r="${radius}" fill="${fill}"/>`
  }

  sky(horizon = canvasHeight): string {
    const { sky, stars } = this.palette
    const points = this.repeat(stars, () => {
      const [x, y] = [this.randomBetween(0, canvasWidth), this.random() ** 1.6 * horizon * 0.8]
      const twinkle = 0.65 + 0.35 * Math.sin(this.time * 2.5 + this.randomBetween(0, 9))
      return `<circle cx="${x}" cy="${y}" r="${this.randomBetween(0.6, 1.9)}" opacity="${twinkle * this.randomBetween(0.4, 1)}"/>`
    })
    return `${this.gradientRect(
      0,
      0,
      canvasWidth,
      horizon + 2,
      sky.map((color) => [color]),
    )}<g fill="#fff">${points.join('')}</g>`
  }

  sun(x: number, y: number, radius: number): string {
    return `${this.glow(x, y, radius * 7, this.palette.sun, 0.55)}<circle cx="${x}" cy="${y}" r="${radius}" fill="${this.palette.sun}"/>`
  }

  clouds(count: number, y: number, spread: number): string {
    return this.repeat(count, () => {
      const [w, top, speed] = [
        this.randomBetween(140, 380),
        y + this.randomBetween(-spread, spread),
        this.randomBetween(4, 14),
      ]
      const x = this.randomBetween(-100, canvasWidth) + this.time * speed
      // A single path, because overlapping shapes would show through.
      const puffs = this.repeat(5, (i) => {
        const r = (w / 9) * (1 + Math.sin((i + 1) * 0.9) * this.randomBetween(0.5, 1.1))
        return `M${x + (w * (i + 0.8)) / 6 - r} ${top}a${r} ${r} 0 0 1 ${r * 2} 0a${r} ${r} 0 0 1 ${-r * 2} 0Z`
      })
      const end = w / 14
      const base = `M${x} ${top}a${end} ${end} 0 0 1 ${end} ${-end}h${w - 2 * end}a${end} ${end} 0 0 1 0 ${2 * end}h${2 * end - w}a${end} ${end} 0 0 1 ${-end} ${-end}Z`
      const { fill, svg } = this.gradient(
        [
          [mixColors(this.palette.sun, this.palette.sky[2], 0.3), 0.75],
          [this.palette.air, 0.05],
        ],
        `linearGradient gradientUnits="userSpaceOnUse" x1="0" x2="0" y1="${top - w / 7}" y2="${top + w / 7}"`,
      )
      return `${svg}<path d="${puffs.join('')}${base}" fill="${fill}"/>`
    }).join('')
  }

  /** Returns the y coordinate of hills or mountains for each x. Higher values of `roughness` make them more jagged. */
  terrainOutline(y: number, height: number, roughness: number): (x: number) => number {
    const waves = this.repeat(7, (octave) => ({
      length: (700 / 2 ** octave) * this.randomBetween(0.8, 1.25),
      phase: this.randomBetween(0, 9),
      size: height * 0.55 ** octave * (octave > 1 ? roughness : 1),
    }))
    return (x) =>
      waves.reduce((sum, { length, phase, size }, octave) => {
        const wave = Math.sin((x / length) * Math.PI + phase)
        return sum - size * (octave < 5 && roughness > 0.6 ? 1 - 1.6 * Math.abs(wave) : wave)
      }, y)
  }

  fillBelow(outline: (x: number) => number, top: string, bottom = top): string {
    const points = this.repeat(canvasWidth / 8 + 3, (i) => `${i * 8 - 8} ${outline(i * 8 - 8).toFixed(1)}`)
    const { fill, svg } = this.gradient([[top], [bottom]])
    return `${svg}<path d="M-8 ${canvasHeight + 9}L${points.join('L')}V${canvasHeight + 9}Z" fill="${fill}"/>`
  }

  mist(y: number, depth: number, strength = 0.5): string {
    return this.gradientRect(0, y, canvasWidth, depth, [
      [this.palette.air, 0],
      [this.palette.air, strength],
      [this.palette.air, 0],
    ])
  }

  /** A lake or the sea, with the light of the sun on it. */
  water(y: number, sunX?: number): string {
    const { water, sky, sun } = this.palette
    const bands = this.repeat(150, () => {
      const depth = this.random()
      const isLit = sunX !== undefined && this.random() < 0.6
      const center = isLit
        ? sunX + this.randomBetween(-1, 1) * (20 + depth * 130)
        : this.randomBetween(0, canvasWidth)
      const width = (10 + depth * 90) * this.randomBetween(0.5, 1.2)
      const sway = Math.sin(this.time * 1.6 + this.randomBetween(0, 9)) * (3 + depth * 14)
      const opacity = (isLit ? 0.5 : 0.13) * (0.7 + 0.3 * Math.sin(this.time * 3 + depth * 40))
      return `<rect x="${center - width / 2 + sway}" y="${y + 4 + depth ** 1.7 * (canvasHeight - y)}" width="${width}" height="${1 + depth * 3}" rx="2" opacity="${opacity}"/>`
    })
    return `${this.gradientRect(0, y, canvasWidth, canvasHeight - y, [[mixColors(water, sky[2], 0.55)], [water], [mixColors(water, '#000014', 0.35)]])}<g fill="${sun}">${bands.join('')}</g>`
  }

  firTrees(outline: (x: number) => number, count: number, size: number, color: string): string {
    return this.repeat(count, () => {
      const x = this.randomBetween(-10, canvasWidth + 10)
      const h = size * this.randomBetween(0.55, 1.25)
      const y = outline(x) + 6
      const sway = Math.sin(this.time + x) * h * 0.012
      const tiers = this.repeat(4, (i) => {
        const [top, bottom, w] = [y - h + (i * h) / 5, y - h + ((i + 2) * h) / 5, (h / 9) * (1 + i * 0.75)]
        return `M${x + sway * (4 - i)} ${top}L${x + w} ${bottom}H${x - w}Z`
      })
      return `<path d="${tiers.join('')}M${x - 2} ${y}h4v-${h / 5}h-4Z" fill="${color}"/>`
    }).join('')
  }

  /** Crops the drawing to an aspect ratio. Videos slowly zoom in. */
  toSvg(content: string, ratio: number): string {
    const h = Math.min(canvasHeight, canvasWidth / ratio)
    const zoom = this.time * 0.006
    const frame = [
      zoom * canvasWidth,
      (canvasHeight - h) * 0.55 + zoom * h,
      canvasWidth * (1 - 2 * zoom),
      h * (1 - 2 * zoom),
    ]
    return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${frame.join(' ')}" width="${canvasWidth}" height="${h}">${content}</svg>`
  }
}
