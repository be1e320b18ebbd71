// The app from its sources, with live reload, in front of a stand-in that starts anew when its own sources change.
import { spawn } from 'node:child_process'
import { createServer } from 'node:net'
import { freePort, installPackages } from './prepare.mjs'

const port = await freePort()
await installPackages()
const behind = await new Promise((resolve) => {
  const server = createServer().listen(0, '127.0.0.1', () => {
    const { port } = server.address()
    server.close(() => resolve(port))
  })
})

const environment = { ...process.env, ADDRESS: `http://localhost:${port}` }
const start = (tool, options, env) =>
  spawn(`node_modules/.bin/${tool}`, options, { stdio: 'inherit', env: { ...environment, ...env } })
const parts = [
  start('tsx', ['watch', '--clear-screen=false', 'backend/main.ts'], { PORT: behind }),
  start('vite', ['--logLevel', 'warn'], { PORT: port, BACKEND: `http://127.0.0.1:${behind}` }),
]
const stop = () => {
  for (const part of parts) part.kill()
}
for (const part of parts) part.once('exit', stop)
process.once('SIGTERM', stop)
// A terminal tells them as well: told twice at once, they end in the middle of their work.
process.on('SIGINT', () => {
  for (const part of parts) part.off('exit', stop)
  setTimeout(stop, 2000).unref()
})
