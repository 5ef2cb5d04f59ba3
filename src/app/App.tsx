import { useEffect, useState } from 'react'
import { onDatabaseWaiting, openDb } from '../localDatabase'
import { StartPanel, type StartState } from './StartPanel'

export function App() {
  const [state, setState] = useState<StartState>('opening')
  const [attempt, setAttempt] = useState(1)

  useEffect(() => {
    onDatabaseWaiting(() => setState('waiting'))
    openDb().then(() => setState('ready'), setState)
  }, [attempt])

  function tryAgain() {
    setState('opening')
    setAttempt(attempt + 1)
  }

  return <StartPanel state={state} onTryAgain={tryAgain} />
}
