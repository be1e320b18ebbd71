import { buildApp } from '../scripts/prepare.mjs'

/** Browser tests open the built app, which would otherwise be that of the last build. */
export default async function buildFirst(): Promise<void> {
  if (!(await buildApp())) throw new Error('The app could not be built; the reason stands above.')
}
