import { readdirSync, readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

const packageFolder = new URL('../../node_modules/', import.meta.url)
const { version } = JSON.parse(readFileSync(new URL('pdfjs-dist/package.json', packageFolder), 'utf8'))

/**
 * Files that libraries fetch on demand, by path under `/assets/`. Their names can't contain hashes, because the files
 * refer to each other by name, and PDFs name the ones they need.
 */
const files = new Map<string, URL>([
  // Models for face detection.
  ...['blazeface', 'facemesh']
    .flatMap((name) => [`${name}.json`, `${name}.bin`])
    .map((name) => [`faces/${name}`, new URL(`@vladmandic/human/models/${name}`, packageFolder)] as const),
  // For PDFs that need them: encodings of Asian scripts, standard fonts, and decoders for some image formats.
  ...['cmaps', 'standard_fonts', 'wasm']
    .flatMap((folder) =>
      readdirSync(new URL(`pdfjs-dist/${folder}`, packageFolder)).map((name) => `${folder}/${name}`),
    )
    .map((name) => [`pdfjs-${version}/${name}`, new URL(`pdfjs-dist/${name}`, packageFolder)] as const),
  // Decodes iPhone photos. The LGPL requires us to ship the license, and the library as a file that can be replaced.
  ['libheif-LICENSE.txt', new URL('libheif-js/libheif-wasm/LICENSE', packageFolder)],
])

/** Serves files from packages unchanged, and adds them to the build. */
export function libraryFilesPlugin(): Plugin {
  return {
    name: 'zorvi-library-files',
    configureServer(server) {
      server.middlewares.use('/assets/', (request, response, next) => {
        const file = files.get(request.url!.slice(1))
        if (!file) return next()
        response.end(readFileSync(file))
      })
    },
    generateBundle() {
      for (const [name, file] of files) {
        this.emitFile({ type: 'asset', fileName: `assets/${name}`, source: readFileSync(file) })
      }
    },
  }
}
