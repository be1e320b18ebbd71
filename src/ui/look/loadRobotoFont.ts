import { withTimeout } from '../../platform/withTimeout'

/** In milliseconds. On slower connections, the app starts in a system font and uses Roboto from the next start on. */
const fontTimeout = 1000

/**
 * Shows the app in Roboto, the font of its design, and downloads it where it isn't installed. Android keeps its system
 * font, which is Roboto or the user's choice. Resolves when text can be rendered.
 */
export async function loadRobotoFont(language: string): Promise<void> {
  // Unlike the user agent, `platform` stays the same when a desktop browser emulates a phone.
  const isAndroid = /^Linux arm/.test(navigator.platform)
  if (isAndroid) return
  const sample = document.createElement('span')
  Object.assign(sample.style, {
    position: 'absolute',
    visibility: 'hidden',
    fontFamily: 'Roboto, "Roboto Variable"',
  })
  // Vietnamese characters are in separate font files.
  sample.textContent = language === 'vi' ? 'aăắ' : 'a'
  document.body.append(sample)
  // Browsers start loading a web font when they lay out text that uses it.
  sample.getBoundingClientRect()
  const isInTime = await withTimeout(fontTimeout, document.fonts.ready)
  sample.remove()
  if (isInTime) document.documentElement.classList.add('roboto')
}
