import { withTimeout } from '../../platform/withTimeout'

/** In milliseconds; whoever waits longer for the font sees it from the next start on. */
const fontTimeout = 1000

/**
 * Everybody sees the app in the font that it was drawn with. Phones have it, or what their owner likes better, as their
 * own; other machines may have it under its name, and fetch ours otherwise. Resolves when texts can be drawn.
 */
export async function loadRobotoFont(language: string): Promise<void> {
  // A browser on a desk that passes for a phone doesn't change this name.
  if (/^Linux arm/.test(navigator.platform)) return
  const sample = document.createElement('span')
  Object.assign(sample.style, {
    position: 'absolute',
    visibility: 'hidden',
    fontFamily: 'Roboto, "Roboto Variable"',
  })
  // Vietnamese letters lie in files of their own.
  sample.textContent = language === 'vi' ? 'aăắ' : 'a'
  document.body.append(sample)
  // The browser fetches what it needs as soon as it lays out a text.
  sample.getBoundingClientRect()
  const isInTime = await withTimeout(fontTimeout, document.fonts.ready)
  sample.remove()
  if (isInTime) document.documentElement.classList.add('roboto')
}
