/** Those of a query's tables, by the names that it gives them, that have the column. */
export type AliasOf<DB, TB extends keyof DB, Column extends string> = {
  [Alias in TB]: Column extends keyof DB[Alias] ? Alias : never
}[TB] &
  string
