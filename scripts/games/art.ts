/*
 * Maps the name of each picture to the recipe that it is drawn from. Recipes for the scenes of
 * journeys and encounters are derived from the scenes' names, while the rest are written by hand
 * with three small helpers. draw.ts looks a recipe up by name, draws the place in the chosen
 * light, then the portrait, then the walker, and also uses the name for the picture's file.
 * Renaming an entry therefore renames its file, too.
 */
import { encounters } from '../../backend/games/stories/encounters'
import { journeys } from '../../backend/games/stories/journeys'
import type { Place } from './places'
import type { Look } from './portrait'

/** What a picture shows: a place at a moment of the day, 0 to 4 in `lights`, and perhaps somebody in it. */
export interface Recipe {
  place: Place
  /**
   * draw.ts uses this as an index into `lights`, so 1 is day and 3 is night.
   */
  light: number
  /**
   * If set, the portrait is drawn over the place.
   */
  look?: Look
  /** Somebody walks into it; not where they would stand on a roof or in a window. */
  hasWanderer?: boolean
}

const way = (place: Place, light: number): Recipe => ({ place, light, hasWanderer: true })
const view = (place: Place, light: number): Recipe => ({ place, light })
/**
 * Leaves hasWanderer unset, because the walker is drawn after the portrait and would stand in
 * front of the face.
 */
const person = (place: Place, light: number, look: Look): Recipe => ({ place, light, look })

/** In the order of `lights`. */
const moments = ['dusk', 'day', 'sunset', 'night', 'morning']
/** Nobody walks there. */
const views = ['city', 'street', 'train', 'ship', 'road', 'plants', 'lighthouse']

/** What short stories come to, as "forest-night". */
function scene(name: string): Recipe {
  // Splits at the hyphen, so a place with two words has to be in camel case: "northernLights-day"
  // gives northernLights and day. The cast checks nothing at run time, so a misspelt place only
  // shows when the picture is drawn.
  const [place, moment] = name.split('-') as [Place, string]
  // "forest-night" becomes the forest in light 3 with a walker, "train-day" the train in light 1
  // without one. A moment that isn't in the list gives -1 instead of an error.
  return { place, light: moments.indexOf(moment), hasWanderer: !views.includes(place) }
}
/**
 * Stories may share a scene. Repeated names end up as one entry, because Object.fromEntries keeps
 * one value per key.
 */
const scenes = [...journeys, ...encounters].flatMap((story) => story.scenes)

/**
 * Skin tones that several portraits share, so changing one recolors everybody who has it. Unusual
 * characters, such as the dragon, bring their own color.
 */
const [pale, fair, tan, brown, dark] = ['#f6d8bd', '#f0c6a0', '#d99f70', '#a5704b', '#6b4331']

/**
 * The derived scenes come first, so that an entry written by hand replaces a derived one of the
 * same name. Without names on its command line, draw.ts draws all keys of this object.
 */
export const art: Record<string, Recipe> = {
  ...Object.fromEntries(scenes.map((name) => [name, scene(name)])),

  'grey-point': view('lighthouse', 3),
  'dark-lamp': view('darkLighthouse', 3),
  'below-the-rock': view('cave', 2),
  'two-lamps': way('cave', 0),
  'the-halcyon': view('ship', 3),
  'the-light': view('lighthouse', 2),
  'face-edda': person('lighthouse', 3, {
    skin: fair,
    hair: '#c4bfc6',
    coat: '#d9a833',
    cut: 'bun',
    isOld: true,
  }),
  'face-tom': person('ship', 3, { skin: tan, hair: '#5a3524', coat: '#2c4a6b', cut: 'short' }),
  'night-baker': person('street', 2, { skin: brown, hair: '#1d1320', coat: '#e8dccb', cut: 'curls' }),
  'night-tram': view('street', 3),
  'dawn-street': view('street', 0),

  'glass-castle': way('castle', 0),
  'drowned-library': way('deep', 1),
  'night-express': view('train', 2),
  'red-sands': way('desert', 2),
  'orbit-nine': way('space', 3),
  'whispering-wood': way('forest', 4),
  'winter-palace': way('northernLights', 3),
  'rooftop-heist': view('city', 3),
  'last-ferry': view('ship', 2),
  'mountain-signal': way('mountains', 0),
  'clockwork-city': view('city', 4),
  'tidal-crown': way('deep', 3),
  'desert-radio': view('road', 2),
  'greenhouse-9': view('plants', 1),
  'cave-choir': way('cave', 4),
  'paper-moon': view('street', 2),
  'storm-circus': way('desert', 0),
  'aurora-line': view('northernLights', 0),
  'borrowed-castle': way('castle', 4),
  'midnight-market': view('street', 0),

  'old-captain': person('ship', 4, {
    skin: tan,
    hair: '#dcd6d0',
    coat: '#2c4a6b',
    cut: 'short',
    beard: true,
    isOld: true,
  }),
  'star-librarian': person('northernLights', 3, {
    skin: pale,
    hair: '#8b3f2a',
    coat: '#3d4a8a',
    cut: 'bob',
    glasses: true,
  }),
  'robot-gardener': person('plants', 1, {
    skin: brown,
    hair: '#e2dcd4',
    coat: '#4c7a4a',
    cut: 'bald',
    beard: true,
    isOld: true,
  }),
  'detective-lin': person('city', 2, { skin: fair, hair: '#15121f', coat: '#8a5a3a', cut: 'bob', hat: true }),
  'lighthouse-girl': person('lighthouse', 1, { skin: pale, hair: '#d07a38', coat: '#c94f4f', cut: 'long' }),
  'midnight-tailor': person('street', 0, {
    skin: dark,
    hair: '#241a20',
    coat: '#5b3f8a',
    cut: 'short',
    glasses: true,
  }),
  'train-poet': person('train', 4, {
    skin: tan,
    hair: '#3a2318',
    coat: '#2f6b6b',
    cut: 'curls',
    beard: true,
  }),
  'ghost-landlady': person('forest', 0, {
    skin: '#e9e4ee',
    hair: '#f4f0f7',
    coat: '#9a8fb8',
    cut: 'bun',
    isOld: true,
  }),
  'cloud-mechanic': person('mountains', 1, { skin: fair, hair: '#e3b964', coat: '#3a7ca5', cut: 'short' }),
  'chess-king': person('city', 4, {
    skin: brown,
    hair: '#b8b2b0',
    coat: '#403a44',
    cut: 'short',
    beard: true,
    isOld: true,
  }),
  'moon-courier': person('street', 3, { skin: dark, hair: '#20151c', coat: '#e0583e', cut: 'curls' }),
  'honest-mirror': person('plants', 0, {
    skin: fair,
    hair: '#5a3524',
    coat: '#a8703a',
    cut: 'long',
    beard: true,
  }),
  'winter-witch': person('northernLights', 0, {
    skin: '#e6eef5',
    hair: '#f8fbff',
    coat: '#5a8fb5',
    cut: 'hood',
    isOld: true,
  }),
  'space-cook': person('space', 2, { skin: dark, hair: '#1c141a', coat: '#efe9e0', cut: 'bun' }),
  'forest-doctor': person('forest', 1, {
    skin: tan,
    hair: '#7d8a4f',
    coat: '#3f5a3a',
    cut: 'curls',
    beard: true,
    glasses: true,
  }),
  'time-waitress': person('road', 2, { skin: pale, hair: '#c9463f', coat: '#58b0a8', cut: 'bob' }),
  'shy-dragon': person('cave', 2, {
    skin: '#e58a5a',
    hair: '#a3302c',
    coat: '#7a2f3c',
    cut: 'curls',
    glasses: true,
  }),
  'dream-postman': person('city', 3, {
    skin: fair,
    hair: '#9a939c',
    coat: '#39507a',
    cut: 'short',
    hat: true,
    isOld: true,
  }),
  'silent-singer': person('ship', 0, { skin: brown, hair: '#191219', coat: '#8f2f55', cut: 'long' }),
  'painted-cat-lady': person('castle', 2, {
    skin: fair,
    hair: '#6d2f4f',
    coat: '#2f2a55',
    cut: 'hood',
    isOld: true,
  }),
}
