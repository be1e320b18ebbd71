import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

/** Chrome isn't on the PATH on macOS. */
const macChromePath = '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome'

/** The path in the environment variable CHROMIUM, or else the first Chromium or Chrome installed on this machine. */
export function findChromium() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM
  const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']
  return [...names.flatMap(pathCandidates), macChromePath].find(isExecutable)
}

/** True if Debian's build of Safari's engine is installed, and Xvfb, the virtual display that it renders to. */
export const hasSafari = () =>
  ['WebKitWebDriver', 'Xvfb'].every((name) => pathCandidates(name).some(isExecutable))

const pathCandidates = (name) => (process.env.PATH ?? '').split(delimiter).map((folder) => join(folder, name))

function isExecutable(path) {
  try {
    accessSync(path, constants.X_OK)
    return true
  } catch {
    return false
  }
}
