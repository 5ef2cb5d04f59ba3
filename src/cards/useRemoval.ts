import { useTranslation } from 'react-i18next'
import { showZelToast } from '../kit'
import { captureException } from '../platform/reporting/errorReporting'
import { useAppDispatch } from '../store/accessors'
import { closeRootModal, isOpenWith, openRootModal } from '../store/rootModal'
import { RED_BUTTON } from '../text/colours'
import { reasonOf } from '../text/reasonOf'

interface Removal {
  title: string
  message: string
  description?: string
  /** "Remove" without one. */
  button?: string
  onRemove: () => Promise<unknown>
  /** What the user reads when that fails. The dialog stays. */
  failure: string
}

/** Gives a function that asks before something is removed or deleted, and does it once, however often it is pressed. */
export function useRemoval() {
  const { t } = useTranslation()
  const dispatch = useAppDispatch()
  return ({ title, message, description, button = t('actions.remove'), onRemove, failure }: Removal) => {
    let isBusy = false
    async function remove() {
      if (isBusy) return
      isBusy = true
      try {
        await onRemove()
        // It may have waited for a sync, whose own dialog is open by now.
        dispatch((_, getState) => {
          if (isOpenWith(getState(), remove)) dispatch(closeRootModal())
        })
      } catch (error) {
        captureException(error)
        showZelToast(reasonOf(error, failure))
        isBusy = false
      }
    }
    dispatch(
      openRootModal({
        title: title.toUpperCase(),
        message,
        description,
        leftButton: t('actions.cancel').toUpperCase(),
        rightButton: button.toUpperCase(),
        rightButtonTextStyle: { color: RED_BUTTON },
        onRightButtonPress: remove,
      }),
    )
  }
}
