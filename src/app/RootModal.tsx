import { MessageDialog } from '../kit'
import { useAppDispatch, useAppSelector } from '../store/accessors'
import { openUrl } from '../store/commands/links'
import { closeRootModal, getRootModalState } from '../store/rootModal'
import { getRootModalSettingsState, type RootModalSettings } from '../store/choices/rootModalSettings'
import { contact } from '../text/contact'

/** The application's one dialog, above whatever screen is open. */
export function RootModal() {
  const dispatch = useAppDispatch()
  const dialog = useAppSelector(getRootModalState)
  const settings = useAppSelector(getRootModalSettingsState)
  return (
    <MessageDialog
      {...dialog}
      onLeftButtonPress={dialog.onLeftButtonPress ?? (() => dispatch(closeRootModal()))}
      checked={isChecked(settings, dialog.checkedKey)}
      onLinkPress={() => openUrl(contact.missingPhotosArticle)}
    />
  )
}

function isChecked(settings: RootModalSettings, key = ''): boolean {
  return Boolean(settings[key as keyof RootModalSettings] ?? settings.checkBoxState[key])
}
