import { defineConfig } from '@playwright/test'
import { findChromium } from './scripts/findBrowsers.mjs'

export default defineConfig({
  testDir: 'e2e',
  globalSetup: './e2e/buildFirst.ts',
  fullyParallel: true,
  forbidOnly: Boolean(process.env.CI),
  // Few, because each worker runs one or two browsers that render without a GPU.
  workers: '40%',
  reporter: 'list',
  // `npm test` lists the tests that only passed on the second attempt.
  retries: 1,
  // Generous timeouts for busy machines. They don't slow down passing tests.
  timeout: 240_000,
  expect: { timeout: 30_000 },
  use: {
    // Scale factor of a real phone, where elements have fractional heights in pixels. Chromium only lays them out like
    // that if the factor is also set with the flag below.
    viewport: { width: 412, height: 915 },
    deviceScaleFactor: 2.625,
    isMobile: true,
    hasTouch: true,
    locale: 'en-US',
    userAgent:
      'Mozilla/5.0 (Linux; Android 10; K) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/140.0.0.0 Mobile Safari/537.36',
    launchOptions: {
      executablePath: findChromium(),
      // Fake camera and microphone. Tests still have to grant permission to use them.
      args: ['--use-fake-device-for-media-stream', '--force-device-scale-factor=2.625'],
    },
    screenshot: 'only-on-failure',
  },
})
