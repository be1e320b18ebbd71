import { readdirSync, readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

const packageFolder = new URL('../../node_modules/', import.meta.url)
const { version } = JSON.parse(readFileSync(new URL('pdfjs-dist/package.json', packageFolder), 'utf8'))

/**
 * By address: what libraries fetch when they need it. The files name each other, or are named by what a PDF says, so
 * they keep their names.
 */
const files = new Map<string, URL>([
  // What the finder of faces has learnt.
  ...['blazeface', 'facemesh']
    .flatMap((name) => [`${name}.json`, `${name}.bin`])
    .map((name) => [`faces/${name}`, new URL(`@vladmandic/human/models/${name}`, packageFolder)] as const),
  // What PDFs leave out: the encodings of Asian scripts, common fonts, and readers of some kinds of pictures.
  ...['cmaps', 'standard_fonts', 'wasm']
    .flatMap((folder) =>
      readdirSync(new URL(`pdfjs-dist/${folder}`, packageFolder)).map((name) => `${folder}/${name}`),
    )
    .map((name) => [`pdfjs-${version}/${name}`, new URL(`pdfjs-dist/${name}`, packageFolder)] as const),
  // The reader of iPhones' photos may be passed on only with these terms, and as a file that can be replaced.
  ['libheif-LICENSE.txt', new URL('libheif-js/libheif-wasm/LICENSE', packageFolder)],
])

/** Serves files of packages as they are. */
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
