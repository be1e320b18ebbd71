import { mimeType } from './mimeType'

/** Sets the type of audio and video by URL. Files read from disk have none, and Safari won't play them without one. */
export function withAudioOrVideoType(file: File, url: string): File {
  const type = mimeType(url.split(/[?#]/, 1)[0]!) ?? ''
  if (!/^(audio|video)/.test(type)) return file
  return new File([file], file.name, { type, lastModified: file.lastModified })
}
