/** What calls that never fail resolve to: `[null, value]`, or `[error]`. */
export type Outcome<T> = [error: null, value: T] | [error: Error, value?: undefined]

export async function outcomeOf<T>(work: Promise<T>): Promise<Outcome<T>> {
  try {
    return [null, await work]
  } catch (error) {
    return [error as Error]
  }
}
