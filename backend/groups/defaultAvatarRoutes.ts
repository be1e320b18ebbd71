/*
 * Serves ready-made pictures from memory and default avatars that are drawn for each request from
 * the id or number in the address. Since nothing is stored for the drawn ones, the address alone
 * decides the picture, and clients may cache it for a day.
 */
import { readdirSync, readFileSync } from 'node:fs'
import type { FastifyReply } from 'fastify'
import sharp from 'sharp'
import type { Backend } from '../Backend'
import { limitRendering } from '../files/openImage'
import { HttpError } from '../HttpError'
import { drawDefaultGroupAvatar } from './drawDefaultGroupAvatar'
import { drawDefaultUserAvatar } from './drawDefaultUserAvatar'

const demoAvatarFolder = new URL('./pictures/', import.meta.url)

/**
 * Default avatars of users and groups. Those of users are also available as JPEGs, because notifications can't show
 * SVGs.
 */
export function defaultAvatarRoutes({ app }: Backend): void {
  // Requests look names up in this map and don't touch the disk. A name that isn't in it ends in a
  // 404.
  const demoAvatars = new Map(
    readdirSync(demoAvatarFolder).map((name) => [name, readFileSync(new URL(name, demoAvatarFolder))]),
  )

  const sendImage = (reply: FastifyReply, type: string, image: string | Buffer) =>
    reply.type(`image/${type}`).header('Cache-Control', 'public, max-age=86400').send(image)

  app.get<{ Params: { name: string } }>('/files/ready/:name', async ({ params: { name } }, reply) => {
    const image = demoAvatars.get(name)
    if (!image) throw new HttpError(404, 'This image doesn’t exist.')
    return sendImage(reply, name.endsWith('.svg') ? 'svg+xml' : 'png', image)
  })

  app.get<{ Params: { id: string } }>('/files/faces/:id(^\\d{10}).svg', async ({ params: { id } }, reply) =>
    sendImage(reply, 'svg+xml', drawDefaultUserAvatar(id)),
  )

  // Converts the same drawing that the SVG route sends, so both show the same face. Only the width
  // is set; the height follows, as the drawing is square.
  app.get<{ Params: { id: string } }>('/files/faces/:id(^\\d{10}).jpg', async ({ params: { id } }, reply) =>
    sendImage(
      reply,
      'jpeg',
      await limitRendering(() =>
        sharp(Buffer.from(drawDefaultUserAvatar(id)))
          .resize(192)
          .jpeg({ quality: 88 })
          .toBuffer(),
      ),
    ),
  )

  app.get<{ Params: { number: string } }>(
    '/files/emblems/:number(^\\d{1,9}).svg',
    async ({ params: { number } }, reply) =>
      sendImage(reply, 'svg+xml', drawDefaultGroupAvatar(Number(number))),
  )
}
