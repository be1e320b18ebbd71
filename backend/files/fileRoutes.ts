import type { Backend } from '../Backend'
import { chatFileRoutes } from './chatFileRoutes'
import { presignedUploadRoutes } from './presignedUploadRoutes'
import { serveFiles } from './serveFiles'
import { uploadRoutes } from './uploadRoutes'

export function fileRoutes(backend: Backend): void {
  uploadRoutes(backend)
  presignedUploadRoutes(backend)
  chatFileRoutes(backend)
  serveFiles(backend)
}
