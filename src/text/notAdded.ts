import { listFormat, t } from './i18n'

/** The message about chosen records that weren't added, because others had deleted or removed them. Empty if there are none. */
export function notAdded(names: readonly (string | null | undefined)[]): string {
  const known = names.flatMap((name) => name || [])
  return known.length > 0 ? t('errors.notAdded', { names: listFormat(known) }) : ''
}
