import type { Backend } from '../Backend'
import { chatFileRoutes } from './chatFiles'
import { presignedUploadRoutes } from './presignedUpload'
import { serveFiles } from './serveFiles'
import { uploadRoutes } from './upload'

/** Everything that is sent as a file: taking it, serving it, and what is known about it. */
export function fileRoutes(backend: Backend): void {
  uploadRoutes(backend)
  presignedUploadRoutes(backend)
  chatFileRoutes(backend)
  serveFiles(backend)
}
