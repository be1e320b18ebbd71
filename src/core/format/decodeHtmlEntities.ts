let decoderElement: HTMLTextAreaElement | undefined

/**
 * A text with the characters that it names, as "&mdash;" names one. The browser knows all of them; in an element like
 * this one it reads nothing else. Where there is no browser, as behind notifications, the names stay.
 */
export const decodeHtmlEntities = (text: string): string =>
  text.replace(/&(#\d+|#x[\da-f]+|[a-z][a-z\d]*);/gi, (name) => {
    if (typeof document === 'undefined') return name
    decoderElement ??= document.createElement('textarea')
    decoderElement.innerHTML = name
    // Of names that it doesn't know, it may know the beginning.
    return /.;$/.test(decoderElement.value) ? name : decoderElement.value
  })
