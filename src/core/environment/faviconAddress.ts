/** The sign of a web site, from the favicon service that the build names; unset, from the back end. */
export const faviconAddress = (domain: string): string =>
  `${import.meta.env.VITE_FAVICON_SERVICE ?? ''}/s2/favicons?sz=64&domain=${domain}`
