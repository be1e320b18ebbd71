/*
 * After a build, lists the output folder once, subfolders included, and compresses the matching
 * files in parallel. The handler must set `folder` before it calls `compress`, which joins it with
 * each relative name. The pattern matches no name ending in .br or .gz, so copies aren't
 * compressed again.
 */
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress, constants, gzip } from 'node:zlib'
import type { Plugin } from 'vite'

/** Writes a Brotli and a gzip copy next to every file that gets smaller. */
export function compressionPlugin(): Plugin {
  let folder = ''
  return {
    name: 'zorvi-compressed',
    apply: 'build',
    writeBundle: {
      order: 'post',
      sequential: true,
      // Being last and sequential, it also sees files that other plugins write in this hook, such
      // as sw.js.
      async handler({ dir }) {
        folder = dir!
        const names = readdirSync(folder, { recursive: true, encoding: 'utf8' })
        await Promise.all(
          names.filter((name) => /\.(m?js|css|html|json|svg|wasm|webmanifest)$/.test(name)).map(compress),
        )
      },
    },
  }

  async function compress(name: string): Promise<void> {
    const path = join(folder, name)
    const content = readFileSync(path)
    const brotliOptions = { params: { [constants.BROTLI_PARAM_SIZE_HINT]: content.length } }
    const [brotli, gzipped] = await Promise.all([
      promisify(brotliCompress)(content, brotliOptions),
      promisify(gzip)(content, { level: 9 }),
    ])
    if (brotli.length < content.length) writeFileSync(`${path}.br`, brotli)
    if (gzipped.length < content.length) writeFileSync(`${path}.gz`, gzipped)
  }
}
