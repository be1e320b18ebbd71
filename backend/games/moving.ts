/*
 * Wraps a picture in an animated SVG string of 750 by 1000, with the picture embedded as WebP
 * data, so the bytes passed in must be WebP. Twelve sparks loop in front of it, placed by numbers
 * drawn one after another from `chance`, so adding or reordering draws shifts the later ones.
 */
import { chanceOf } from '../assistant/pictures/chance'

/** The picture of a card, alive: it breathes, and sparks rise in front of it. */
export function moving(picture: Buffer): string {
  const chance = chanceOf(`${picture.length}`)
  const sparks = Array.from({ length: 12 }, () => {
    const [x, start, long] = [60 + chance() * 630, chance() * 9, 6 + chance() * 6]
    // The negative begin puts each spark partway through its loop at the start, so they don't all
    // set off together. Its three animations share these times, so it is invisible when it jumps
    // back down.
    const times = `dur="${long.toFixed(1)}s" begin="-${start.toFixed(1)}s" repeatCount="indefinite"`
    // Sways by up to 45 to either side and returns; as x lies between 60 and 690, a spark's centre
    // stays within 15 and 735.
    const drift = `${x.toFixed()};${(x + chance() * 90 - 45).toFixed()};${x.toFixed()}`
    return `<circle cx="${x.toFixed()}" cy="900" r="${(2 + chance() * 4).toFixed(1)}"><animate attributeName="cy" values="960;260" ${times}/><animate attributeName="cx" values="${drift}" ${times}/><animate attributeName="opacity" values="0;.9;.7;0" ${times}/></circle>`
  })
  // The outer group moves the origin to the centre, so the picture grows from its middle and not
  // from a corner. The scale needs a group of its own, because animating it there would replace
  // the translation.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 750 1000" width="750" height="1000"><g transform="translate(375 500)"><g><animateTransform attributeName="transform" type="scale" values="1;1.09;1" dur="14s" repeatCount="indefinite"/><image href="data:image/webp;base64,${picture.toString('base64')}" x="-375" y="-500" width="750" height="1000"/></g></g><g fill="#ffe7b0">${sparks.join('')}</g></svg>`
}
