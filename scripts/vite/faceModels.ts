import { readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

const folder = new URL('../../node_modules/@vladmandic/human/models/', import.meta.url)
const names = ['blazeface', 'facemesh'].flatMap((name) => [`${name}.json`, `${name}.bin`])

/** Serves what the finder of faces has learnt, from its package. Its files name each other, so they keep their names. */
export function faceModels(): Plugin {
  return {
    name: 'zorvi-face-models',
    configureServer(server) {
      server.middlewares.use('/assets/faces/', (request, response, next) => {
        const name = names.find((name) => request.url === `/${name}`)
        if (!name) return next()
        response.end(readFileSync(new URL(name, folder)))
      })
    },
    generateBundle() {
      for (const name of names) {
        const source = readFileSync(new URL(name, folder))
        this.emitFile({ type: 'asset', fileName: `assets/faces/${name}`, source })
      }
    },
  }
}
