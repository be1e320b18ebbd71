/*
 * Sets up the file routes of one backend: form uploads, presigned uploads, registration with
 * feedback, and serving what was uploaded.
 */
import type { Backend } from '../Backend'
import { fileRegistrationRoutes } from './fileRegistrationRoutes'
import { formUploadRoutes } from './formUploadRoutes'
import { presignedUploadRoutes } from './presignedUploadRoutes'
import { serveUploadedFiles } from './serveUploadedFiles'

export function fileRoutes(backend: Backend): void {
  formUploadRoutes(backend)
  presignedUploadRoutes(backend)
  fileRegistrationRoutes(backend)
  serveUploadedFiles(backend)
}
