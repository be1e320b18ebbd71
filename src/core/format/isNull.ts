/** Nothing, or a text that stands for nothing: some of the back end's services write "null". */
export const isNull = (value: unknown): value is undefined | null | '' | 'null' =>
  value === undefined || value === null || value === '' || value === 'null'
