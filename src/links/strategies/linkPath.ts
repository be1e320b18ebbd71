/** What stands between the host of a link and its query. Browsers disagree on where the host of a `zorvi://` link ends. */
export const linkPath = (link: string): string => /^[^:/]+:\/\/[^/?#]*([^?#]*)/.exec(link)?.[1] ?? ''
