/** The path of a link. `URL` doesn't help, because browsers disagree on where the host of a `zorvi://` link ends. */
export const linkPath = (link: string): string => /^[^:/]+:\/\/[^/?#]*([^?#]*)/.exec(link)?.[1] ?? ''
