let reader: HTMLTextAreaElement | undefined

/**
 * A text with the characters that it names, as "&mdash;" names one. The browser knows all of them; in an element like
 * this one it reads nothing else. Where there is no browser, as behind notifications, the names stay.
 */
export const withCharacters = (text: string): string =>
  text.replace(/&(#\d+|#x[\da-f]+|[a-z][a-z\d]*);/gi, (name) => {
    if (typeof document === 'undefined') return name
    reader ??= document.createElement('textarea')
    reader.innerHTML = name
    // Of names that it doesn't know, it may know the beginning.
    return /.;$/.test(reader.value) ? name : reader.value
  })
