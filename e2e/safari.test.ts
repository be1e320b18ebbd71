/*
 * Runs one long scenario in Safari's engine, from the terms through the sign-in to a chat that
 * survives a reload. The `safari` fixture opens a page on the demo back end and hands it to the
 * test. The test finds things by their visible text, and since `type` is given no target, each
 * field is tapped before its text is typed. The steps build on each other and only work in this
 * order.
 */
import { writeFileSync } from 'node:fs'
import { demoPassword } from '../backend/accounts/demoAccounts'
import { hasSafari } from '../scripts/findBrowsers.mjs'
import { test as base } from './test'
import { WebKitPage } from './WebKitPage'

const test = base.extend<{ safari: WebKitPage }>({
  safari: ({ demoBackend }, use, info) =>
    WebKitPage.open(async (page) => {
      await page.goto(demoBackend.url)
      await use(page)
      // The outcome is known only after `use` has returned, so the screenshot of a failure is
      // taken here, still inside the callback that has the page.
      if (info.status !== info.expectedStatus) {
        writeFileSync(info.outputPath('safari.png'), await page.screenshot())
      }
    }),
})

test.skip(!hasSafari(), 'Safari’s engine isn’t installed.')

const enter = '\uE007'

test('in Safari, the terms open, and users can sign in and chat with the assistant, also after a reload', async ({
  safari,
}) => {
  await safari.tap('Terms Of Service')
  await safari.inFrame(() => safari.tap('Back to Zorvi'))

  await safari.tap('Continue with other ways')
  await safari.tap('you@example.com')
  await safari.type(`ana@zorvi.test${enter}`)
  await safari.tap('Enter Password')
  await safari.type(demoPassword + enter)
  // Closes the teen mode dialog. `prepareAppForTests` runs too late here to prevent it.
  await safari.tap('Got It')

  await safari.tap('Lisbon in May')
  await safari.tap('@Zorvi')
  await safari.type(`what is 6 times 7?${enter}`)
  await safari.waitForText('42')
  await safari.reload()
  await safari.waitForText('42')
  await safari.tap('@Zorvi')
  // The second question has a different answer, because the 42 that is still in the chat would
  // satisfy the wait at once.
  await safari.type(`what is 7 times 8?${enter}`)
  await safari.waitForText('56')
})
