import type { Backend } from '../Backend'
import { fileRegistrationRoutes } from './fileRegistrationRoutes'
import { multipartUploadRoutes } from './multipartUploadRoutes'
import { presignedUploadRoutes } from './presignedUploadRoutes'
import { serveFiles } from './serveFiles'

export function fileRoutes(backend: Backend): void {
  multipartUploadRoutes(backend)
  presignedUploadRoutes(backend)
  fileRegistrationRoutes(backend)
  serveFiles(backend)
}
