/** Gives a function that saves one value after another. Of those that come while one is being saved only the last counts. */
export function latestOnly<T>(save: (value: T) => Promise<unknown>): (value: T) => Promise<void> {
  let next: { value: T } | undefined
  let isSaving = false
  return async (value) => {
    next = { value }
    if (isSaving) return
    isSaving = true
    while (next) {
      const { value: latest } = next
      next = undefined
      await save(latest)
    }
    isSaving = false
  }
}
