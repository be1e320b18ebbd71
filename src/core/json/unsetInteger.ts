/** An integer that nobody has set, the smallest of 64 bits. As an id it asks the database for the next free one. */
export const unsetInteger = -(2 ** 63)
