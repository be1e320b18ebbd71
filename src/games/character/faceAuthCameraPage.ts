import { page } from '../../core/navigator/page'

/** Takes a portrait. Resolves to the photo's local path, or to undefined when there is none. */
export const faceAuthCameraPage = page<object, string>(
  '/FaceAuthCameraPage',
  async () => (await import('./FaceAuthCameraPage')).FaceAuthCameraPage,
)
