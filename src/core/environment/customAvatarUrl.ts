/** Empty for the picture that the back end gives those who have chosen none: all of them lie at one host. */
export function customAvatarUrl(url: string): string {
  const host = import.meta.env.VITE_DEFAULT_AVATAR_HOST
  return host && url.includes(host) ? '' : url
}
