/** True for nullish values, "" and "null", which some of the back end's services send. */
export const isNull = (value: unknown): value is undefined | null | '' | 'null' =>
  value === undefined || value === null || value === '' || value === 'null'
