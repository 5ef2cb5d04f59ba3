import { useEffect, useState } from 'react'
import { AppState, StatusBar } from 'react-native'
import { Provider } from 'react-redux'
import { PersistGate } from 'redux-persist/integration/react'
import { followBackKey } from '../platform/device/backKey'
import { captureException, routingInstrumentation } from '../platform/reporting/errorReporting'
import { ErrorBoundary, KitProvider } from '../kit'
import { onDatabaseWaiting, openDb } from '../database'
import { analytics, WatchedNavigation } from '../platform/reporting/analytics'
import { readLeftTexts } from '../repositories/notes'
import { persistor, store } from '../store/store'
import { GRAY_BACKGROUND } from '../text/colours'
import { navigation } from './navigation'
import { RootModal } from './RootModal'
import { RootStack } from './RootStack'
import { StartPanel } from './StartPanel'

/** Nothing is shown before the database is open: every screen reads it. */
export function App() {
  const [state, setState] = useState<'opening' | 'waiting' | 'failed' | 'open'>('opening')

  useEffect(() => {
    if (state !== 'opening') return
    onDatabaseWaiting(() => setState('waiting'))
    openDb().then(
      async () => {
        await readLeftTexts().catch(captureException)
        persistor.persist()
        setState('open')
      },
      (error) => {
        captureException(error)
        setState('failed')
      },
    )
  }, [state])

  return (
    <Provider store={store}>
      <KitProvider>
        {state === 'open' ? (
          <ErrorBoundary root>
            <PersistGate persistor={persistor}>
              <Navigation />
              <RootModal />
            </PersistGate>
          </ErrorBoundary>
        ) : (
          <StartPanel state={state} onReload={() => setState('opening')} />
        )}
      </KitProvider>
    </Provider>
  )
}

function Navigation() {
  // A setting changed just before the application is closed must not be lost.
  useEffect(() => {
    const subscription = AppState.addEventListener('change', () => void persistor.flush())
    return () => subscription.remove()
  }, [])

  function watch() {
    followBackKey(navigation)
    routingInstrumentation.registerNavigationContainer(navigation)
    analytics.start()
  }

  return (
    <>
      <StatusBar backgroundColor={GRAY_BACKGROUND} barStyle="dark-content" />
      <WatchedNavigation ref={navigation} documentTitle={{ enabled: false }} onReady={watch}>
        <RootStack />
      </WatchedNavigation>
    </>
  )
}
