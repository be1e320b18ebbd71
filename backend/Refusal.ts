/** Thrown anywhere in a route to answer with a status and a text for the person at the phone. */
export class Refusal extends Error {
  constructor(
    readonly statusCode: number,
    message: string,
  ) {
    super(message)
  }
}
