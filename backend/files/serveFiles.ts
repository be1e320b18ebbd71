import type { Backend } from '../Backend'
import { Refusal } from '../Refusal'

/** What a browser may show in place; everything else is a download, and no type makes a script or a style of it. */
const inlineTypes = /^(image|video|audio)\/|^application\/pdf$|^text\/plain$/

/** Files by their id, which nobody can guess. Players ask for pieces of them. */
export function serveFiles({ app, files }: Backend): void {
  app.get<{ Params: { name: string } }>('/files/:name', async (request, reply) => {
    const file = files.byPath(`/files/${request.params.name}`)
    if (!file) throw new Refusal(404, 'This file doesn’t exist.')

    const isShown = inlineTypes.test(file.type)
    reply.headers({
      'Content-Type': isShown ? file.type : 'application/octet-stream',
      'X-Content-Type-Options': 'nosniff',
      'Content-Disposition': `${isShown ? 'inline' : 'attachment'}; filename*=UTF-8''${encodeURIComponent(file.name)}`,
      'Cache-Control': 'public, max-age=31536000, immutable',
      'Accept-Ranges': 'bytes',
      'Access-Control-Allow-Origin': '*',
      'Access-Control-Expose-Headers': 'Content-Length, Content-Range',
      // Somebody's page or drawing must not act as the app, whose origin it shares.
      'Content-Security-Policy': "sandbox; default-src 'none'; style-src 'unsafe-inline'; img-src data:",
    })
    const range = parseRange(request.headers.range, file.size)
    if (range === 'unsatisfiable') {
      return reply.status(416).header('Content-Range', `bytes */${file.size}`).send()
    }
    if (range) {
      reply.status(206).header('Content-Range', `bytes ${range.start}-${range.end}/${file.size}`)
    }
    reply.header('Content-Length', range ? range.end - range.start + 1 : file.size)
    return reply.send(files.read(file.id, range))
  })
}

/** One range; several at once, or something else, get the whole file. */
function parseRange(header: string | undefined, size: number) {
  const [, first = '', last = ''] = header?.match(/^bytes=(\d*)-(\d*)$/) ?? []
  if (!first && !last) return undefined
  const start = first ? Number(first) : Math.max(0, size - Number(last))
  const end = first && last ? Math.min(Number(last), size - 1) : size - 1
  return start > end ? 'unsatisfiable' : { start, end }
}
