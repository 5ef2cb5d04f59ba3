/** SQLite limits the values of a statement: lists of ids go in pieces, one statement each. */
export function* chunkArray<T>(items: readonly T[], size = 500): Generator<T[]> {
  for (let start = 0; start < items.length; start += size) yield items.slice(start, start + size)
}
