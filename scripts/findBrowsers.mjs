import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

const onMac = '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome'

/** The machine's own browser: the one that CHROMIUM names, or the first on the PATH. On a Mac it lies outside of that. */
export function findChromium() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM
  const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']
  return [...names.flatMap(onPath), onMac].find(isProgram)
}

/** Whether the machine has Safari's engine, as Debian builds it, and the screen without a monitor that it draws on. */
export const hasSafari = () => ['WebKitWebDriver', 'Xvfb'].every((name) => onPath(name).some(isProgram))

const onPath = (name) => (process.env.PATH ?? '').split(delimiter).map((folder) => join(folder, name))

function isProgram(path) {
  try {
    accessSync(path, constants.X_OK)
    return true
  } catch {
    return false
  }
}
