import { useEffect, useEffectEvent, useState } from 'react'
import { captureException } from '../../platform/reporting/errorReporting'
import { forgetLostNotes, getLostNotes, type LostNote } from '../../repositories/notes'
import { useAppDispatch, useAppSelector, useUserId } from '../../store/accessors'
import { openLostNotesModal } from '../../store/commands/dialogs'
import { closeRootModal, getRootModalState } from '../../store/rootModal'
import { useReading } from '../../store/useReading'

/**
 * Opens a dialog with lost notes, such as those on deleted records, and opens it again after another dialog has
 * replaced it.
 */
export function useTellingLostNotes() {
  const dispatch = useAppDispatch()
  const userId = useUserId()!
  const notes = useReading(() => getLostNotes(userId)).answer
  const [read, setRead] = useState<readonly LostNote[]>()
  const hasRoom = !useAppSelector(getRootModalState).isVisible
  const isDue = hasRoom && Boolean(notes?.length) && notes !== read

  const tell = useEffectEvent(() => {
    function close() {
      setRead(notes!)
      dispatch(closeRootModal())
      forgetLostNotes(userId, notes!).catch(captureException)
    }
    dispatch(openLostNotesModal(notes!, close))
  })
  useEffect(() => {
    if (isDue) tell()
  }, [isDue])
}
