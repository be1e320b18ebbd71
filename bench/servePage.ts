import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build, type Connect, type Plugin, preview } from 'vite'

/** Builds a page that shows one part of the app by itself, `bench/pages/<name>`, and serves it. */
export async function servePage(name: string, backend?: Connect.SimpleHandleFunction) {
  const outDir = mkdtempSync(join(tmpdir(), `zorvi-${name}-`))
  const options = {
    root: join(import.meta.dirname, 'pages'),
    publicDir: join(import.meta.dirname, '../public'),
    configFile: join(import.meta.dirname, '../vite.config.ts'),
    // For index.html, which all of them share.
    define: { 'import.meta.env.PAGE': JSON.stringify(name) },
    logLevel: 'error',
  } as const
  await build({ ...options, build: { outDir, emptyOutDir: true } })
  const api: Plugin = {
    name: 'api',
    configurePreviewServer: ({ middlewares }) => void (backend && middlewares.use('/api', backend)),
  }
  const app = await preview({
    ...options,
    plugins: [api],
    build: { outDir },
    preview: { port: 0, open: false },
  })
  return {
    url: app.resolvedUrls!.local[0]!,
    async close() {
      await app.close()
      rmSync(outDir, { recursive: true })
    },
  }
}
