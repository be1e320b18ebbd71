import type { Backend } from '../Backend'
import { fileRegistrationRoutes } from './fileRegistrationRoutes'
import { presignedUploadRoutes } from './presignedUploadRoutes'
import { serveFiles } from './serveFiles'
import { uploadRoutes } from './uploadRoutes'

export function fileRoutes(backend: Backend): void {
  uploadRoutes(backend)
  presignedUploadRoutes(backend)
  fileRegistrationRoutes(backend)
  serveFiles(backend)
}
