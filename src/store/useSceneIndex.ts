import { useAppDispatch, useAppSelector, useSelectedProductions } from './accessors'
import { getScenesFromDb } from './commands/sceneCommands'
import { useReading } from './useReading'
import { useToday } from './useToday'

/** The scene index, as it is stored for as long as the screen can be seen. */
export function useSceneIndex() {
  const dispatch = useAppDispatch()
  const { answer } = useReading(() => dispatch(getScenesFromDb()), [useSelectedProductions(), useToday()])
  return { index: useAppSelector((state) => state.sceneIndex), isRead: answer !== undefined }
}
