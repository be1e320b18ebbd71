/*
 * Serves ready-made pictures from memory and draws default avatars on request from the id or
 * number in the address. Each route hands its result to one helper, which sets the image type and
 * lets clients cache it for a day.
 */
import { readdirSync, readFileSync } from 'node:fs'
import type { FastifyReply } from 'fastify'
import { SvgRenderer } from '../assistant/pictures/SvgRenderer'
import type { Backend } from '../Backend'
import { Refusal } from '../Refusal'
import { drawDefaultAvatar } from './drawDefaultAvatar'
import { drawDefaultGroupAvatar } from './drawDefaultGroupAvatar'

const demoAvatarFolder = new URL('./pictures/', import.meta.url)

/** What people and groups look like that have chosen no picture. Notifications take no SVG: faces come as photos, too. */
export function avatarRoutes({ app }: Backend): void {
  // Read once at registration, so a picture added to the folder later shows up after a restart.
  const ready = new Map(
    readdirSync(demoAvatarFolder).map((name) => [name, readFileSync(new URL(name, demoAvatarFolder))]),
  )
  const studio = new SvgRenderer()
  // The renderer lives as long as the app and is closed with it.
  app.addHook('onClose', async () => studio.close())

  const send = (reply: FastifyReply, type: string, picture: string | Buffer) =>
    reply.type(`image/${type}`).header('Cache-Control', 'public, max-age=86400').send(picture)

  app.get<{ Params: { name: string } }>('/files/ready/:name', async ({ params: { name } }, reply) => {
    const picture = ready.get(name)
    if (!picture) throw new Refusal(404, 'This image doesn’t exist.')
    return send(reply, name.endsWith('.svg') ? 'svg+xml' : 'png', picture)
  })

  app.get<{ Params: { id: string } }>('/files/faces/:id(^\\d{10}).svg', async ({ params: { id } }, reply) =>
    send(reply, 'svg+xml', drawDefaultAvatar(id)),
  )

  app.get<{ Params: { id: string } }>('/files/faces/:id(^\\d{10}).jpg', async ({ params: { id } }, reply) =>
    send(reply, 'jpeg', Buffer.from(await studio.renderJpeg(id, () => drawDefaultAvatar(id), 192))),
  )

  // At most nine digits, so Number gives an exact integer.
  app.get<{ Params: { number: string } }>(
    '/files/emblems/:number(^\\d{1,9}).svg',
    async ({ params: { number } }, reply) => send(reply, 'svg+xml', drawDefaultGroupAvatar(Number(number))),
  )
}
