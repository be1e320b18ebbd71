import { defineConfig } from '@playwright/test'
import { findChromium } from './scripts/findChromium.mjs'

export default defineConfig({
  testDir: 'e2e',
  forbidOnly: Boolean(process.env.CI),
  retries: process.env.CI ? 2 : 0,
  // Each drives a browser or two that draw without a graphics card.
  workers: '40%',
  reporter: 'list',
  // Long enough for a machine that is busy with other things.
  timeout: 120_000,
  expect: { timeout: 20_000 },
  use: {
    viewport: { width: 393, height: 852 },
    deviceScaleFactor: 2,
    isMobile: true,
    hasTouch: true,
    locale: 'en-US',
    userAgent:
      'Mozilla/5.0 (Linux; Android 10; K) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/140.0.0.0 Mobile Safari/537.36',
    launchOptions: { executablePath: findChromium() },
    screenshot: 'only-on-failure',
    // It films all that moves, which costs more than the test.
    trace: 'on-first-retry',
  },
})
