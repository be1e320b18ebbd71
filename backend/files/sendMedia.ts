import type { FastifyReply } from 'fastify'

/** Sends one of the demo back end's own files. Supports range requests, which video and audio players need. */
export function sendMedia(reply: FastifyReply, file: Uint8Array, type: string): FastifyReply {
  reply.type(type).headers({
    'Cache-Control': 'public, max-age=86400',
    'Accept-Ranges': 'bytes',
    // The page may have been opened at localhost, although ADDRESS is set.
    'Access-Control-Allow-Origin': '*',
  })
  const { range } = reply.request.headers
  const [, first, last] = range?.match(/^bytes=(\d+)-(\d*)$/) ?? []
  if (first === undefined || Number(first) >= file.length) return reply.send(file)
  const end = Math.min(last ? Number(last) : file.length - 1, file.length - 1)
  reply.status(206).header('Content-Range', `bytes ${first}-${end}/${file.length}`)
  return reply.send(file.subarray(Number(first), end + 1))
}
