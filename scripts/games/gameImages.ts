/*
 * Maps image names to what should be drawn for them. Most of the names that stories use as
 * backgrounds need no entry of their own, because their specs are parsed from the name itself,
 * while games, characters and special scenes are listed by hand through three small helpers.
 * `renderImages.ts` looks specs up by name and, when no names are requested, goes through all
 * keys. The specs are plain data, so nothing is drawn here.
 */
import { encounters } from '../../backend/games/stories/encounters'
import { journeys } from '../../backend/games/stories/journeys'
import type { SceneLocation } from './drawLocation'
import type { CharacterLook } from './drawPortrait'

/**
 * A character and a wanderer are independent options on top of the location, and with neither the
 * image is just the scenery.
 */
export interface ImageSpec {
  /**
   * Selects the drawing function in `drawLocation`.
   */
  location: SceneLocation
  /** Index in `palettes` and `timesOfDay`. */
  lightIndex: number
  /**
   * Drawn over the location. It also slows down the motion of a game card from 2 to 0.5.
   */
  character?: CharacterLook
  /** Shows somebody with a lantern from behind. In some locations, they would stand on a roof or in a window. */
  hasWanderer?: boolean
}

/**
 * Meant for locations with open ground in the middle, since the figure is drawn at a fixed
 * position.
 */
const withWanderer = (location: SceneLocation, lightIndex: number): ImageSpec => ({
  location,
  lightIndex,
  hasWanderer: true,
})
/**
 * Leaves `hasWanderer` undefined, which counts as false when the frame is drawn.
 */
const landscape = (location: SceneLocation, lightIndex: number): ImageSpec => ({ location, lightIndex })
/**
 * Sets no wanderer, because that figure is painted after the portrait at x = 600 and would cover
 * the character's chest.
 */
const characterIn = (location: SceneLocation, lightIndex: number, character: CharacterLook): ImageSpec => ({
  location,
  lightIndex,
  character,
})

/** In the order of `palettes`. */
const timesOfDay = ['dusk', 'day', 'sunset', 'night', 'morning']
/**
 * Consulted only for parsed names; entries written by hand choose through their helper. A new
 * location that isn't listed here gets a wanderer in its parsed backgrounds.
 */
const locationsWithoutWanderer = ['city', 'street', 'train', 'ship', 'road', 'plants', 'lighthouse']

/** Parses the name of a short story's background, such as "forest-night". */
function specFromName(name: string): ImageSpec {
  // Expects one hyphen, with a key of `drawLocation` before it and an entry of `timesOfDay` after
  // it. The cast doesn't check this, and `indexOf` gives -1 for an unknown time, which has no
  // palette. "forest-night" becomes forest with light 3 and a wanderer, "train-day" becomes train
  // with light 1 and none.
  const [location, timeOfDay] = name.split('-') as [SceneLocation, string]
  return {
    location,
    lightIndex: timesOfDay.indexOf(timeOfDay),
    hasWanderer: !locationsWithoutWanderer.includes(location),
  }
}
/**
 * Several stories may share a background. Repeated names are harmless, because they parse to equal
 * specs and end up under one key.
 */
const backgroundNames = [...journeys, ...encounters].flatMap((story) => story.backgrounds)

/**
 * Skin tones shared by several characters, before `drawPortrait` tints them. Characters with
 * unusual skin give their own color instead.
 */
const [pale, fair, tan, brown, dark] = ['#f6d8bd', '#f0c6a0', '#d99f70', '#a5704b', '#6b4331']

/**
 * The parsed names are spread first, so an entry below with the same name wins. A key is also the
 * file name of the still image and the seed for the random details, so renaming one alters the
 * picture too. A key that equals a game's id additionally gets a card video, and `renderImages.ts`
 * refers to a few others by name. The number in each entry is the light: 'night-express' uses 2,
 * which is sunset.
 */
export const gameImages: Record<string, ImageSpec> = {
  ...Object.fromEntries(backgroundNames.map((name) => [name, specFromName(name)])),

  'grey-point': landscape('lighthouse', 3),
  'dark-lamp': landscape('darkLighthouse', 3),
  'below-the-rock': landscape('cave', 2),
  'two-lamps': withWanderer('cave', 0),
  'the-halcyon': landscape('ship', 3),
  'the-light': landscape('lighthouse', 2),
  'face-edda': characterIn('lighthouse', 3, {
    skin: fair,
    hair: '#c4bfc6',
    coat: '#d9a833',
    haircut: 'bun',
    isOld: true,
  }),
  'face-tom': characterIn('ship', 3, { skin: tan, hair: '#5a3524', coat: '#2c4a6b', haircut: 'short' }),
  'night-baker': characterIn('street', 2, {
    skin: brown,
    hair: '#1d1320',
    coat: '#e8dccb',
    haircut: 'curls',
  }),
  'night-tram': landscape('street', 3),
  'dawn-street': landscape('street', 0),

  'glass-castle': withWanderer('castle', 0),
  'drowned-library': withWanderer('deep', 1),
  'night-express': landscape('train', 2),
  'red-sands': withWanderer('desert', 2),
  'orbit-nine': withWanderer('space', 3),
  'whispering-wood': withWanderer('forest', 4),
  'winter-palace': withWanderer('northernLights', 3),
  'rooftop-heist': landscape('city', 3),
  'last-ferry': landscape('ship', 2),
  'mountain-signal': withWanderer('mountains', 0),
  'clockwork-city': landscape('city', 4),
  'tidal-crown': withWanderer('deep', 3),
  'desert-radio': landscape('road', 2),
  'greenhouse-9': landscape('plants', 1),
  'cave-choir': withWanderer('cave', 4),
  'paper-moon': landscape('street', 2),
  'storm-circus': withWanderer('desert', 0),
  'aurora-line': landscape('northernLights', 0),
  'borrowed-castle': withWanderer('castle', 4),
  'midnight-market': landscape('street', 0),

  'old-captain': characterIn('ship', 4, {
    skin: tan,
    hair: '#dcd6d0',
    coat: '#2c4a6b',
    haircut: 'short',
    beard: true,
    isOld: true,
  }),
  'star-librarian': characterIn('northernLights', 3, {
    skin: pale,
    hair: '#8b3f2a',
    coat: '#3d4a8a',
    haircut: 'bob',
    glasses: true,
  }),
  'robot-gardener': characterIn('plants', 1, {
    skin: brown,
    hair: '#e2dcd4',
    coat: '#4c7a4a',
    haircut: 'bald',
    beard: true,
    isOld: true,
  }),
  'detective-lin': characterIn('city', 2, {
    skin: fair,
    hair: '#15121f',
    coat: '#8a5a3a',
    haircut: 'bob',
    hat: true,
  }),
  'lighthouse-girl': characterIn('lighthouse', 1, {
    skin: pale,
    hair: '#d07a38',
    coat: '#c94f4f',
    haircut: 'long',
  }),
  'midnight-tailor': characterIn('street', 0, {
    skin: dark,
    hair: '#241a20',
    coat: '#5b3f8a',
    haircut: 'short',
    glasses: true,
  }),
  'train-poet': characterIn('train', 4, {
    skin: tan,
    hair: '#3a2318',
    coat: '#2f6b6b',
    haircut: 'curls',
    beard: true,
  }),
  'ghost-landlady': characterIn('forest', 0, {
    skin: '#e9e4ee',
    hair: '#f4f0f7',
    coat: '#9a8fb8',
    haircut: 'bun',
    isOld: true,
  }),
  'cloud-mechanic': characterIn('mountains', 1, {
    skin: fair,
    hair: '#e3b964',
    coat: '#3a7ca5',
    haircut: 'short',
  }),
  'chess-king': characterIn('city', 4, {
    skin: brown,
    hair: '#b8b2b0',
    coat: '#403a44',
    haircut: 'short',
    beard: true,
    isOld: true,
  }),
  'moon-courier': characterIn('street', 3, {
    skin: dark,
    hair: '#20151c',
    coat: '#e0583e',
    haircut: 'curls',
  }),
  'honest-mirror': characterIn('plants', 0, {
    skin: fair,
    hair: '#5a3524',
    coat: '#a8703a',
    haircut: 'long',
    beard: true,
  }),
  'winter-witch': characterIn('northernLights', 0, {
    skin: '#e6eef5',
    hair: '#f8fbff',
    coat: '#5a8fb5',
    haircut: 'hood',
    isOld: true,
  }),
  'space-cook': characterIn('space', 2, { skin: dark, hair: '#1c141a', coat: '#efe9e0', haircut: 'bun' }),
  'forest-doctor': characterIn('forest', 1, {
    skin: tan,
    hair: '#7d8a4f',
    coat: '#3f5a3a',
    haircut: 'curls',
    beard: true,
    glasses: true,
  }),
  'time-waitress': characterIn('road', 2, { skin: pale, hair: '#c9463f', coat: '#58b0a8', haircut: 'bob' }),
  'shy-dragon': characterIn('cave', 2, {
    skin: '#e58a5a',
    hair: '#a3302c',
    coat: '#7a2f3c',
    haircut: 'curls',
    glasses: true,
  }),
  'dream-postman': characterIn('city', 3, {
    skin: fair,
    hair: '#9a939c',
    coat: '#39507a',
    haircut: 'short',
    hat: true,
    isOld: true,
  }),
  'silent-singer': characterIn('ship', 0, { skin: brown, hair: '#191219', coat: '#8f2f55', haircut: 'long' }),
  'painted-cat-lady': characterIn('castle', 2, {
    skin: fair,
    hair: '#6d2f4f',
    coat: '#2f2a55',
    haircut: 'hood',
    isOld: true,
  }),
}
