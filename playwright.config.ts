import { defineConfig } from '@playwright/test'
import { findChromium } from './scripts/findBrowsers.mjs'

export default defineConfig({
  testDir: 'e2e',
  globalSetup: './e2e/buildFirst.ts',
  fullyParallel: true,
  forbidOnly: Boolean(process.env.CI),
  // Each drives a browser or two that draw without a graphics card.
  workers: '40%',
  reporter: 'list',
  // `npm test` names those that needed it.
  retries: 1,
  // Long enough for a machine that is busy with ten other things. Whatever holds doesn't wait for them.
  timeout: 240_000,
  expect: { timeout: 30_000 },
  use: {
    // A real phone's, where heights are fractions of a pixel, which Chromium respects only if it is started with them.
    viewport: { width: 412, height: 915 },
    deviceScaleFactor: 2.625,
    isMobile: true,
    hasTouch: true,
    locale: 'en-US',
    userAgent:
      'Mozilla/5.0 (Linux; Android 10; K) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/140.0.0.0 Mobile Safari/537.36',
    launchOptions: {
      executablePath: findChromium(),
      // A camera that films a green wall and a microphone that hums; nobody may use them unless a test allows it.
      args: ['--use-fake-device-for-media-stream', '--force-device-scale-factor=2.625'],
    },
    screenshot: 'only-on-failure',
  },
})
