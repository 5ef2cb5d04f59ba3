import { useTranslation } from 'react-i18next'
import { showZelToast } from '../../kit'
import { captureException } from '../../platform/reporting/errorReporting'
import { useAppDispatch } from '../../store/accessors'
import { createScriptLocationThunk } from '../../store/lists/scriptLocations'
import { reasonOf } from '../../text/reasonOf'

/** Gives a function that adds a location to the show and answers its local id, or null when it fails. */
export function useCreateScriptLocation() {
  const { t } = useTranslation()
  const dispatch = useAppDispatch()
  return (name: string): Promise<string | null> =>
    dispatch(createScriptLocationThunk(name.toUpperCase())).catch((error) => {
      captureException(error)
      showZelToast(reasonOf(error, t('screens.EditSceneView.createScriptLocationError')))
      return null
    })
}
