import react from '@vitejs/plugin-react'
import { loadEnv } from 'vite'
import { defineConfig } from 'vitest/config'
import { messages } from './scripts/vite/messages.ts'

export default defineConfig(({ mode }) => ({
  plugins: [messages(loadEnv(mode === 'test' ? 'development' : mode, '.', 'VITE_')), react()],
  build: { target: 'chrome120', cssCodeSplit: true, assetsInlineLimit: 0 },
  worker: { format: 'es' },
  server: {
    port: Number(process.env.PORT ?? 8393),
    strictPort: true,
    proxy: Object.fromEntries(
      ['/api', '/im', '/files', '/dev'].map((path) => [path, { target: process.env.BACKEND, ws: true }]),
    ),
  },
  test: { include: ['{src,backend,scripts}/**/*.test.{ts,tsx}'] },
}))
