import type { Backend } from '../Backend'
import { HttpError } from '../HttpError'

/**
 * Types that browsers may display. Everything else is downloaded, so that no upload can run as a script or style sheet.
 * The same goes for SVG images, because one of 2 KB with nested references can freeze a browser.
 */
const inlineTypes = /^(image\/(?!svg)|video\/|audio\/)|^application\/pdf$|^text\/plain$/

/** Serves uploaded files without sign-in, because their ids can't be guessed. */
export function serveUploadedFiles({ app, files }: Backend): void {
  app.get<{ Params: { name: string } }>('/files/:name', async (request, reply) => {
    const file = files.byPath(`/files/${request.params.name}`)
    if (!file) throw new HttpError(404, 'This file doesn’t exist.')

    const isInline = inlineTypes.test(file.type)
    reply.headers({
      'Content-Type': isInline ? file.type : 'application/octet-stream',
      'X-Content-Type-Options': 'nosniff',
      'Content-Disposition': `${isInline ? 'inline' : 'attachment'}; filename*=UTF-8''${encodeURIComponent(file.name)}`,
      'Cache-Control': 'public, max-age=31536000, immutable',
      'Accept-Ranges': 'bytes',
      'Access-Control-Allow-Origin': '*',
      'Access-Control-Expose-Headers': 'Content-Length, Content-Range',
      // Prevents XSS by uploaded HTML and SVG files, which share the app's origin.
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

/** Supports only single ranges. For anything else, the whole file is sent. */
function parseRange(header: string | undefined, size: number) {
  const [, first = '', last = ''] = header?.match(/^bytes=(\d*)-(\d*)$/) ?? []
  if (!first && !last) return undefined
  const start = first ? Number(first) : Math.max(0, size - Number(last))
  const end = first && last ? Math.min(Number(last), size - 1) : size - 1
  return start > end ? 'unsatisfiable' : { start, end }
}
