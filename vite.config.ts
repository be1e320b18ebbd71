import react from '@vitejs/plugin-react'
import { loadEnv } from 'vite'
import { defineConfig } from 'vitest/config'
import { compressionPlugin } from './scripts/vite/compressionPlugin.ts'
import { l10nPlugin } from './scripts/vite/l10nPlugin.ts'
import { libraryFilesPlugin } from './scripts/vite/libraryFilesPlugin.ts'
import { pageChunksPlugin } from './scripts/vite/pageChunksPlugin.ts'
import { serviceWorkerPlugin } from './scripts/vite/serviceWorkerPlugin.ts'
import { backendPaths } from './src/platform/serviceWorker/backendPaths.ts'

export default defineConfig(({ mode }) => ({
  plugins: [
    l10nPlugin(loadEnv(mode === 'test' ? 'development' : mode, '.', 'VITE_')),
    react(),
    libraryFilesPlugin(),
    pageChunksPlugin(),
    serviceWorkerPlugin(),
    compressionPlugin(),
  ],
  // 4 is `Features.DirSelector`. For Chrome 119, Lightning CSS would replace `:dir()` by a list of languages in all
  // browsers, but the assistant's answers have no `lang`.
  css: { lightningcss: { exclude: 4 } },
  build: {
    target: ['chrome119', 'ios17'],
    cssCodeSplit: true,
    assetsInlineLimit: 0,
    // The largest chunk is the face detection, which is loaded on demand.
    chunkSizeWarningLimit: 2000,
    rolldownOptions: { checks: { pluginTimings: false } },
  },
  worker: { format: 'es', rolldownOptions: { checks: { pluginTimings: false } } },
  // Pre-bundling would break the relative URL of its WebAssembly file.
  optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm'] },
  server: {
    port: Number(process.env.PORT ?? 8393),
    strictPort: true,
    proxy: {
      [`^(${backendPaths.join('|')})(/|$)`]: {
        target: process.env.BACKEND ?? 'http://127.0.0.1:8393',
        ws: true,
      },
    },
  },
  test: {
    // Overrides the shell's NODE_ENV: with `production`, React lacks `act`, which tests need.
    env: { NODE_ENV: 'test' },
    include: ['{src,backend,scripts}/**/*.test.{ts,tsx}'],
    // Long enough for a busy machine.
    testTimeout: 30_000,
    hookTimeout: 60_000,
    setupFiles: ['scripts/testSetup.ts'],
  },
}))
