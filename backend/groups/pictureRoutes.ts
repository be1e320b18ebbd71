import { readdirSync, readFileSync } from 'node:fs'
import type { Backend } from '../Backend'
import { Refusal } from '../Refusal'

const folder = new URL('./pictures/', import.meta.url)

/** The faces of the ready accounts and groups. Notifications take no SVG: people's faces are there as PNG, too. */
export function pictureRoutes({ app }: Backend): void {
  const pictures = new Map(readdirSync(folder).map((name) => [name, readFileSync(new URL(name, folder))]))

  app.get<{ Params: { name: string } }>('/files/ready/:name', async ({ params }, reply) => {
    const picture = pictures.get(params.name)
    if (!picture) throw new Refusal(404, 'There is no such picture.')
    const type = params.name.endsWith('.svg') ? 'image/svg+xml' : 'image/png'
    return reply.type(type).header('Cache-Control', 'public, max-age=86400').send(picture)
  })
}
