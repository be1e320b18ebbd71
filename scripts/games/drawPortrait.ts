/*
 * Builds a portrait as a string of SVG elements in fixed coordinates centered on x = 600. The
 * look's colors are first mixed with the scene's palette, and shadow and outline colors are
 * derived from the results. The haircut then selects one shape behind the head and one in front of
 * the face, and the optional features add their own layers. Nothing is kept between calls, so the
 * same look, palette and blink state give the same face in each frame.
 */
import { mixColors } from '../../backend/assistant/pictures/Palette'
import type { SceneCanvas } from '../../backend/assistant/pictures/SceneCanvas'

export interface CharacterLook {
  skin: string
  /**
   * Also colors the beard and, darkened, the eyes, brows and glasses, so it matters even for a
   * bald character.
   */
  hair: string
  coat: string
  /**
   * Each value needs an entry in both `hairBehindHead` and `fringe`.
   */
  haircut: 'long' | 'short' | 'bun' | 'curls' | 'bald' | 'bob' | 'hood'
  beard?: boolean
  glasses?: boolean
  hat?: boolean
  /**
   * Adds wrinkle lines only. Grey hair has to be given in `hair`.
   */
  isOld?: boolean
}

/** Draws a character from the chest up, tinted with the colors of the location. */
export function drawPortrait(
  c: SceneCanvas,
  { skin: skinColor, hair: hairColor, coat: coatColor, haircut, beard, glasses, hat, isOld }: CharacterLook,
  isBlinking = false,
): string {
  // The names on the left must keep the order of the array. The cast is needed because `map`
  // returns a plain array without a known length.
  const [skin, hair, coat] = [skinColor, hairColor, coatColor].map((color) =>
    mixColors(color, c.palette.land, 0.16),
  ) as [string, string, string]
  // Starts from the tinted skin, so it moves toward the land color a second time.
  const shadow = mixColors(skin, c.palette.land, 0.32)
  const outline = mixColors(hair, '#120a20', 0.55)
  // Palettes without a lamp fall back to the sun. This color feeds the glow and the fringe.
  const lightColor = c.palette.lamp ?? c.palette.sun
  const hairBehindHead = {
    long: `<path d="M486 400Q470 240 600 232Q730 240 714 400Q722 560 752 640H448Q478 560 486 400Z" fill="${hair}"/>`,
    bob: `<path d="M482 420Q468 236 600 232Q732 236 718 420Q722 500 690 516H510Q478 500 482 420Z" fill="${hair}"/>`,
    bun: `<circle cx="600" cy="226" r="50" fill="${hair}"/><path d="M494 390Q484 250 600 246Q716 250 706 390Z" fill="${hair}"/>`,
    curls: c
      .repeat(15, (i) => {
        // Spreads the curls over an arc from 0.86π to 2.14π, open at the chin. Dividing by 14 puts
        // the last of the 15 circles exactly on the end. For i = 7 the angle is 1.5π, which gives
        // the top of the head at x = 600, y = 254.
        const angle = Math.PI * (0.86 + (i / 14) * 1.28)
        return `<circle cx="${600 + Math.cos(angle) * 112}" cy="${378 + Math.sin(angle) * 124}" r="44" fill="${hair}"/>`
      })
      .join(''),
    short: `<path d="M496 390Q480 246 600 240Q720 246 704 390Z" fill="${hair}"/>`,
    bald: '',
    hood: `<path d="M446 640Q440 210 600 196Q760 210 754 640Z" fill="${mixColors(coat, '#0a0818', 0.3)}"/>`,
  }[haircut]
  // Holds path data only. The empty string for bald is falsy, so no path element is added below.
  const fringe = {
    long: 'M500 372Q498 266 600 262Q702 266 700 372Q676 300 606 290Q540 300 500 372Z',
    bob: 'M498 368Q494 262 600 260Q706 262 702 368Q700 330 680 330H520Q500 330 498 368Z',
    bun: 'M504 360Q508 268 600 264Q692 268 696 360Q668 300 600 296Q532 300 504 360Z',
    curls: 'M508 342Q520 270 600 268Q680 270 692 342Q660 306 630 322Q600 298 570 322Q540 306 508 342Z',
    short: 'M502 366Q496 262 604 258Q712 262 698 366Q690 310 640 306Q560 322 502 366Z',
    bald: '',
    hood: 'M506 350Q520 276 600 272Q680 276 694 350Q650 300 600 304Q550 300 506 350Z',
  }[haircut]
  const eye = (x: number) =>
    `<path d="M${x - 19} 398Q${x} 382 ${x + 19} 398Q${x} 410 ${x - 19} 398Z" fill="#fbf6ee"/><circle cx="${x}" cy="397" r="8.5" fill="${outline}"/><circle cx="${x + 3}" cy="394" r="2.6" fill="#fff"/><path d="M${x - 21} 397Q${x} 379 ${x + 21} 397" stroke="${outline}" stroke-width="4" fill="none" stroke-linecap="round"/><path d="M${x - 22} 372Q${x} 360 ${x + 20} 370" stroke="${outline}" stroke-width="6" fill="none" stroke-linecap="round"/>`
  // Covers an open eye instead of replacing it. The skin-colored shape reaches 23 to each side,
  // past the lash line's 21, and leaves the brow visible.
  const closedEyelid = (x: number) =>
    `<path d="M${x - 23} 399Q${x} 371 ${x + 23} 399Q${x} 412 ${x - 23} 399Z" fill="${skin}"/><path d="M${x - 21} 398Q${x} 411 ${x + 21} 398" stroke="${outline}" stroke-width="4" fill="none" stroke-linecap="round"/>`
  // The order is the paint order, as later SVG elements cover earlier ones: the face hides the top
  // of the neck, eyelids must follow the eyes, and the hat goes over the fringe.
  const parts = [
    c.glow(600, 380, 330, lightColor, 0.38),
    hairBehindHead,
    `<path d="M556 470h88v130h-88Z" fill="${shadow}"/>`,
    `<path d="M380 900V820Q384 610 548 566Q600 606 652 566Q816 610 820 820V900Z" fill="${coat}"/>`,
    `<path d="M548 566Q600 640 652 566L668 588Q612 700 600 812Q588 700 532 588Z" fill="${mixColors(coat, '#fff6e6', 0.24)}"/>`,
    `<ellipse cx="501" cy="404" rx="14" ry="24" fill="${shadow}"/><ellipse cx="699" cy="404" rx="14" ry="24" fill="${shadow}"/>`,
    `<path d="M502 380Q500 274 600 270Q700 274 698 380Q698 512 600 528Q502 512 502 380Z" fill="${skin}"/>`,
    `<path d="M640 276Q700 292 698 380Q698 512 600 528Q668 488 664 390Q662 320 640 276Z" fill="${shadow}" opacity=".45"/>`,
    eye(556),
    eye(644),
    isBlinking ? closedEyelid(556) + closedEyelid(644) : '',
    `<path d="M602 402Q612 434 598 440Q590 441 586 436" stroke="${shadow}" stroke-width="5" fill="none" stroke-linecap="round"/>`,
    beard
      ? `<path d="M504 420Q512 452 556 456Q600 444 644 456Q688 452 696 420Q704 560 600 584Q496 560 504 420Z" fill="${hair}"/><path d="M574 474Q600 488 626 474" stroke="${mixColors(skin, '#7a2030', 0.5)}" stroke-width="7" fill="none" stroke-linecap="round"/>`
      : `<path d="M568 474Q600 494 634 472" stroke="${mixColors(skin, '#8a2036', 0.6)}" stroke-width="7" fill="none" stroke-linecap="round"/>`,
    `<circle cx="540" cy="438" r="19" fill="#e8545a" opacity=".16"/><circle cx="660" cy="438" r="19" fill="#e8545a" opacity=".16"/>`,
    isOld
      ? `<path d="M530 418q10 8 24 6M670 418q-10 8-24 6M566 330q34-8 68 0M552 452q-6 14-2 26M648 452q6 14 2 26" stroke="${shadow}" stroke-width="3.5" fill="none" stroke-linecap="round"/>`
      : '',
    fringe && `<path d="${fringe}" fill="${mixColors(hair, lightColor, 0.14)}"/>`,
    glasses
      ? `<g fill="#fff" fill-opacity=".12" stroke="${outline}" stroke-width="5"><circle cx="556" cy="398" r="32"/><circle cx="644" cy="398" r="32"/><path d="M588 394q12-8 24 0" fill="none"/></g>`
      : '',
    hat
      ? `<path d="M440 318Q600 262 760 318Q600 344 440 318Z" fill="${mixColors(coat, '#0a0818', 0.4)}"/><path d="M506 302Q512 186 600 184Q688 186 694 302Q600 280 506 302Z" fill="${mixColors(coat, '#0a0818', 0.25)}"/><path d="M506 300Q600 278 694 300l-2-26Q600 254 508 274Z" fill="${c.palette.accent}"/>`
      : '',
  ]
  return parts.join('')
}
