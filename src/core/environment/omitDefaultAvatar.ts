/** Returns an empty text for the default avatars that the back end assigns, which are all on one host. */
export function omitDefaultAvatar(url: string): string {
  const host = import.meta.env.VITE_DEFAULT_AVATAR_HOST
  return host && url.includes(host) ? '' : url
}
