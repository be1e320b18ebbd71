// Serves the app with live reload, and restarts the demo back end whenever its code changes.
import { spawn } from 'node:child_process'
import { createServer } from 'node:net'
import { installPackages, requireFreePort } from './prepare.mjs'

const port = await requireFreePort()
await installPackages()
const backendPort = await new Promise((resolve) => {
  const server = createServer().listen(0, '127.0.0.1', () => {
    const { port } = server.address()
    server.close(() => resolve(port))
  })
})

const sharedEnv = { ...process.env, ADDRESS: `http://localhost:${port}` }
const startTool = (tool, options, env) =>
  spawn(`node_modules/.bin/${tool}`, options, { stdio: 'inherit', env: { ...sharedEnv, ...env } })
const processes = [
  startTool('tsx', ['watch', '--clear-screen=false', 'backend/main.ts'], { PORT: backendPort }),
  startTool('vite', ['--logLevel', 'warn'], { PORT: port, BACKEND: `http://127.0.0.1:${backendPort}` }),
]
const stopAll = () => {
  for (const child of processes) child.kill()
}
for (const child of processes) child.once('exit', stopAll)
process.once('SIGTERM', stopAll)
// On Ctrl+C, the terminal signals the child processes, too. A second signal right away would kill them in the middle of
// their shutdown, so only send one if they are still running after 2 s.
process.on('SIGINT', () => {
  for (const child of processes) child.off('exit', stopAll)
  setTimeout(stopAll, 2000).unref()
})
