import { createHash } from 'node:crypto'
import { readdirSync, readFileSync } from 'node:fs'
import { join, relative } from 'node:path'
import { fileURLToPath } from 'node:url'
import { build, type Plugin } from 'vite'

const workerSourcePath = (path: string) =>
  fileURLToPath(new URL(`../../src/platform/serviceWorker/${path}`, import.meta.url))

/** `npm run dev` works without a service worker. This one replaces the one of an earlier build at the same origin. */
const unregisterScript = `
  addEventListener('install', () => skipWaiting())
  addEventListener('activate', async () => {
    await registration.unregister()
    for (const page of await clients.matchAll({ type: 'window' })) page.navigate(page.url)
  })
`

/**
 * Not precached, because these files are large and few users need them: libraries for PDFs, iPhone photos, face
 * detection and QR codes, the in-memory replacement for IndexedDB, and fonts that most phones have. Their names stay
 * the same from build to build, so an app that is open during a deployment still finds them. Never add our own pages,
 * whose names change.
 */
const rarelyNeeded =
  /^\/assets\/(pdfjs|pdf\.worker|libheif|human|faces\/|zxing|databasesInMemory|roboto|twemoji)/

/** Builds the service worker last, because it contains the list of all files to precache. */
export function serviceWorkerPlugin(): Plugin {
  let target: string | string[] | false
  return {
    name: 'zorvi-offline-app',
    configResolved({ build }) {
      target = build.target
    },
    configureServer(server) {
      server.middlewares.use('/sw.js', (_, response) => {
        response.setHeader('Content-Type', 'text/javascript')
        response.end(unregisterScript)
      })
    },
    async writeBundle({ dir }, bundle) {
      const languages: Record<string, string> = {}
      for (const chunk of Object.values(bundle)) {
        const languageMatch =
          chunk.type === 'chunk' && /\/l10n\/messages\/(\w+)\.json$/.exec(chunk.facadeModuleId ?? '')
        if (languageMatch) languages[languageMatch[1]!] = `/${chunk.fileName}`
      }
      const listedSeparately = ['/index.html', ...Object.values(languages)]
      const files = listFiles(dir!).filter(
        (file) => !listedSeparately.includes(file) && !file.endsWith('.md') && !rarelyNeeded.test(file),
      )
      const isCode = (file: string) => /^\/assets\/.*\.(js|css)$/.test(file)
      const withHash = (file: string) =>
        file.startsWith('/assets/') ? file : `${file}?${contentHash(join(dir!, file))}`
      const appFiles = {
        page: `/?${contentHash(join(dir!, 'index.html'))}`,
        code: files.filter(isCode),
        languages,
        rest: files.filter((file) => !isCode(file)).map(withHash),
      }
      await build({
        configFile: false,
        logLevel: 'warn',
        publicDir: false,
        define: { appFiles: JSON.stringify(appFiles) },
        build: {
          target,
          outDir: dir,
          emptyOutDir: false,
          rolldownOptions: {
            input: workerSourcePath('worker.ts'),
            output: { format: 'iife', entryFileNames: 'sw.js' },
          },
        },
      })
    },
  }
}

function listFiles(folder: string): string[] {
  return readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => `/${relative(folder, join(entry.parentPath, entry.name))}`)
    .sort()
}

function contentHash(path: string): string {
  return `sha256-${createHash('sha256').update(readFileSync(path)).digest('base64')}`
}
