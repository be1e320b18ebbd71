import type { Page } from '@playwright/test'

interface FakeRecognizer {
  isListening: boolean
  say(words: string): void
}

declare global {
  var recognizer: FakeRecognizer
}

/** Installs a fake speech recognition, for pages opened afterwards. The returned `say` makes it hear words. */
export async function fakeSpeechRecognition(page: Page) {
  await page.addInitScript(() => {
    const recognizer: FakeRecognizer = { isListening: false, say() {} }
    class FakeSpeechRecognition {
      onstart = () => {}
      onresult = (_: object) => {}
      onend = () => {}
      start() {
        recognizer.isListening = true
        recognizer.say = (transcript) => this.onresult({ results: [[{ transcript }]] })
        setTimeout(() => this.onstart())
      }
      stop() {
        recognizer.isListening = false
        setTimeout(() => this.onend(), 100)
      }
      abort() {
        recognizer.isListening = false
      }
    }
    Object.assign(window, { recognizer, webkitSpeechRecognition: FakeSpeechRecognition })
  })
  return {
    say: (words: string) => page.evaluate((words) => recognizer.say(words), words),
    isListening: () => page.evaluate(() => recognizer.isListening),
  }
}
