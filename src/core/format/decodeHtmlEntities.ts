let decoderElement: HTMLTextAreaElement | undefined

/**
 * Decodes HTML entities such as "&mdash;" with the browser's parser. A textarea can only contain text, so no other HTML
 * is parsed. Without a DOM, for example in the service worker, entities stay as they are.
 */
export const decodeHtmlEntities = (text: string): string =>
  text.replace(/&(#\d+|#x[\da-f]+|[a-z][a-z\d]*);/gi, (name) => {
    if (typeof document === 'undefined') return name
    decoderElement ??= document.createElement('textarea')
    decoderElement.innerHTML = name
    // The browser may decode only the beginning of an unknown name. Leave the whole name unchanged then.
    return /.;$/.test(decoderElement.value) ? name : decoderElement.value
  })
