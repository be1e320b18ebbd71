import react from '@vitejs/plugin-react'
import { loadEnv } from 'vite'
import { defineConfig } from 'vitest/config'
import { compressionPlugin } from './scripts/vite/compressionPlugin.ts'
import { libraryFilesPlugin } from './scripts/vite/libraryFilesPlugin.ts'
import { messagesPlugin } from './scripts/vite/messagesPlugin.ts'
import { pageChunksPlugin } from './scripts/vite/pageChunksPlugin.ts'
import { serviceWorkerPlugin } from './scripts/vite/serviceWorkerPlugin.ts'
import { backendPaths } from './src/platform/serviceWorker/backendPaths.ts'

export default defineConfig(({ mode }) => ({
  plugins: [
    messagesPlugin(loadEnv(mode === 'test' ? 'development' : mode, '.', 'VITE_')),
    react(),
    libraryFilesPlugin(),
    pageChunksPlugin(),
    serviceWorkerPlugin(),
    compressionPlugin(),
  ],
  // `Features.DirSelector`: for the sake of Chrome 119, `:dir()` would become a list of languages in all browsers, and the
  // text of an answer has none.
  css: { lightningcss: { exclude: 4 } },
  build: {
    target: ['chrome119', 'ios17'],
    cssCodeSplit: true,
    assetsInlineLimit: 0,
    // The largest finds faces, and comes with the first picture that needs it.
    chunkSizeWarningLimit: 2000,
    rolldownOptions: { checks: { pluginTimings: false } },
  },
  worker: { format: 'es', rolldownOptions: { checks: { pluginTimings: false } } },
  // It finds its own WebAssembly file, which pre-bundling would move away from it.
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
    // Where a shell has set another one, React would come without what tests need.
    env: { NODE_ENV: 'test' },
    include: ['{src,backend,scripts}/**/*.test.{ts,tsx}'],
    // Long enough for a machine that is busy with other things.
    testTimeout: 30_000,
    hookTimeout: 60_000,
    setupFiles: ['scripts/testSetup.ts'],
  },
}))
