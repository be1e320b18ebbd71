import { buildApp } from '../scripts/prepare.mjs'

/** Rebuilds the app, because the browser tests use the build and not the sources. */
export default async function buildFirst(): Promise<void> {
  if (!(await buildApp())) throw new Error('The app could not be built. See the errors above.')
}
