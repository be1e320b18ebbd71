/*
 * Builds one benchmark page with Vite into a temporary folder and serves the result from a free
 * port. The build and the preview share their options, so both use the same root and config. The
 * caller has to call `close`, which stops the server before it deletes the files.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build, type Connect, type Plugin, preview } from 'vite'

/** Builds and serves the page `bench/pages/<name>`, which shows a single part of the app. */
export async function servePage(name: string, backend?: Connect.SimpleHandleFunction) {
  // A folder of its own for each call, so that builds running side by side don't overwrite each
  // other.
  const outDir = mkdtempSync(join(tmpdir(), `zorvi-${name}-`))
  const options = {
    root: join(import.meta.dirname, 'pages'),
    publicDir: join(import.meta.dirname, '../public'),
    configFile: join(import.meta.dirname, '../vite.config.ts'),
    // For index.html, which all pages share.
    define: { 'import.meta.env.PAGE': JSON.stringify(name) },
    logLevel: 'error',
  } as const
  // Vite doesn't empty a folder outside its root unless told to.
  await build({ ...options, build: { outDir, emptyOutDir: true } })
  const apiPlugin: Plugin = {
    name: 'api',
    // `use` returns the middleware app, which is itself a function, and Vite would call a function
    // returned from this hook. `void` prevents that.
    configurePreviewServer: ({ middlewares }) => void (backend && middlewares.use('/api', backend)),
  }
  const server = await preview({
    ...options,
    plugins: [apiPlugin],
    build: { outDir },
    preview: { port: 0, open: false },
  })
  return {
    url: server.resolvedUrls!.local[0]!,
    async close() {
      await server.close()
      rmSync(outDir, { recursive: true })
    },
  }
}
