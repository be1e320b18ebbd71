import type { Page } from '@playwright/test'

interface FakeRecogniser {
  isListening: boolean
  say(words: string): void
}

declare global {
  var recogniser: FakeRecogniser
}

/** Gives the browser a recogniser of speech that hears what it is told. For a page that has not been opened yet. */
export async function fakeSpeechRecognition(page: Page) {
  await page.addInitScript(() => {
    const recogniser: FakeRecogniser = { isListening: false, say() {} }
    class Recognition {
      onstart = () => {}
      onresult = (_: object) => {}
      onend = () => {}
      start() {
        recogniser.isListening = true
        recogniser.say = (transcript) => this.onresult({ results: [[{ transcript }]] })
        setTimeout(() => this.onstart())
      }
      stop() {
        recogniser.isListening = false
        setTimeout(() => this.onend(), 100)
      }
      abort() {
        recogniser.isListening = false
      }
    }
    Object.assign(window, { recogniser, webkitSpeechRecognition: Recognition })
  })
  return {
    say: (words: string) => page.evaluate((words) => recogniser.say(words), words),
    isListening: () => page.evaluate(() => recogniser.isListening),
  }
}
