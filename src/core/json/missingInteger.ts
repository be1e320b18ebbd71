/**
 * Marks an integer as not set: the minimum of 64-bit integers. As an id, the database replaces it with the next free
 * one.
 */
export const missingInteger = -(2 ** 63)
