import { useEffect, useEffectEvent, useState } from 'react'
import { captureException } from '../../platform/reporting/errorReporting'
import { forgetLostNotes, getLostNotes, type LostNote } from '../../repositories/notes'
import { useAppDispatch, useAppSelector, useUserId } from '../../store/accessors'
import { openLostNotesModal } from '../../store/commands/dialogs'
import { closeRootModal, getRootModalState } from '../../store/rootModal'
import { useReading } from '../../store/useReading'

/** Shows lost notes, such as those on deleted records, in a dialog. If another dialog replaces it, it opens again. */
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
