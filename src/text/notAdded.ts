import i18n, { listFormat } from './i18n'

/** Names what was chosen but has been deleted or taken away by others before it was saved. Nothing when all was there. */
export function notAdded(names: readonly (string | null | undefined)[]): string {
  const known = names.flatMap((name) => name || [])
  return known.length > 0 ? i18n.t('errors.notAdded', { names: listFormat(known) }) : ''
}
