import { createHash } from 'node:crypto'
import { readdirSync, readFileSync } from 'node:fs'
import { join, relative } from 'node:path'
import { fileURLToPath } from 'node:url'
import { build, type Plugin } from 'vite'

const workerSourcePath = (path: string) =>
  fileURLToPath(new URL(`../../src/platform/serviceWorker/${path}`, import.meta.url))

/** Under live reload the app comes from its sources; a worker that an earlier build left at this address makes way. */
const unregisterScript = `
  addEventListener('install', () => skipWaiting())
  addEventListener('activate', async () => {
    await registration.unregister()
    for (const page of await clients.matchAll({ type: 'window' })) page.navigate(page.url)
  })
`

/**
 * Large, and needed by few people: what reads a PDF or an iPhone's photo comes with the first one, what finds faces or
 * reads codes with the camera for them, what stands in for databases where the browser keeps none, and fonts that most
 * phones have. Each is a library by itself, whose name stays from build to build: an app that is open while a new version
 * is uploaded still finds it. Pages of our own never belong here.
 */
const rarelyNeeded =
  /^\/assets\/(pdfjs|pdf\.worker|libheif|human|faces\/|zxing|databasesInMemory|roboto|twemoji)/

/** Builds the service worker last, with the list of all that was built before it. */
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
        const language =
          chunk.type === 'chunk' && /\/l10n\/messages\/(\w+)\.json$/.exec(chunk.facadeModuleId ?? '')
        if (language) languages[language[1]!] = `/${chunk.fileName}`
      }
      const listed = ['/index.html', ...Object.values(languages)]
      const files = listFiles(dir!).filter(
        (file) => !listed.includes(file) && !file.endsWith('.md') && !rarelyNeeded.test(file),
      )
      const isCode = (file: string) => /^\/assets\/.*\.(js|css)$/.test(file)
      const version = (file: string) =>
        file.startsWith('/assets/') ? file : `${file}?${contentHash(join(dir!, file))}`
      const appFiles = {
        page: `/?${contentHash(join(dir!, 'index.html'))}`,
        code: files.filter(isCode),
        languages,
        rest: files.filter((file) => !isCode(file)).map(version),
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
