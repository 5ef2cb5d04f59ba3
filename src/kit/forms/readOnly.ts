import { createContext, useContext, useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { showZelToast } from '../frames/toasts'

/** True inside a form that its user may only read. */
export const ReadOnly = createContext(false)

export const useIsReadOnly = () => useContext(ReadOnly)

/** Tells who is filling in something when they may no longer do so. */
export function useClosedNotice(isReadOnly = false) {
  const { t } = useTranslation()
  const wasReadOnly = useRef(isReadOnly)
  useEffect(() => {
    if (isReadOnly && !wasReadOnly.current) showZelToast(t('errors.closed'))
    wasReadOnly.current = isReadOnly
  }, [isReadOnly, t])
}
